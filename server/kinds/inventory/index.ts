export {materialIssue} from './materialIssue'
