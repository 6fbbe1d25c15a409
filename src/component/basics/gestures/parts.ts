export {SortableTiles} from '@/component/choosers/tile-grid/sortable'
export {ImageBrowserScreen} from '@/component/pictures/image-browser/imageBrowserScreen'
export {SortableCells} from '@/component/pictures/image-grid-uploader/sortableCells'
