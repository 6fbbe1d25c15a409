export type {DataTableColumn, TableRow} from './column'
