import {download, fetchContent} from '@/platform/web-file'
import type {SaveToAlbum} from './album'

export const saveToAlbum: SaveToAlbum = async (address, name) => {
  download(await fetchContent(address), name)
  return true
}
