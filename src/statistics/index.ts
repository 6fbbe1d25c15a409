export {filterReport, GroupedReport, GroupedReportStore, pickStyle, useReport} from './grouped'
