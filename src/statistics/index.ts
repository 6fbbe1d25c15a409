export {filterReport, GroupedReport, GroupedReportStore, pickStyle} from './grouped'
