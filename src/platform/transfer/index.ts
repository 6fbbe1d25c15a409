export {uploadInBackground} from './background'
export {download} from './download'
export {type LocalFile, localFileContent} from './localFile'
export {transfer} from './transfer'
