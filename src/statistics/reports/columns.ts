import type {DataTableColumn} from '@/component/quantities/data-table-view'

/** So that all of them stand on a phone without being pushed aside. */
const widths: Record<number, number> = {2: 80, 3: 50, 4: 42}

export const figures = (...columns: [title: string, key: string][]): DataTableColumn[] =>
  columns.map(([title, key]) => ({title, key, width: widths[columns.length] ?? 50}))

export const place = (title: string): DataTableColumn => ({title, key: 'index', width: 32})
export const ranking: DataTableColumn = {title: '排名', key: 'index', width: 32, type: 'ranking'}
export const product = (title: string): DataTableColumn => ({title, key: 'imageUrls', width: 105, type: 'product'})
