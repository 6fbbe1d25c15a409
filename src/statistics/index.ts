export {filterReport, GroupedReport, GroupedReportStore, pickStyle, useReport} from './grouped'
export type {Pictured} from './reports/reportStore'
