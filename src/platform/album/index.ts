import type {SaveToAlbum} from './album'

export const saveToAlbum: SaveToAlbum = async (address, name) => {
  const answer = await fetch(address)
  if (!answer.ok) throw new Error(`HTTP ${answer.status}`)
  const href = URL.createObjectURL(await answer.blob())
  Object.assign(document.createElement('a'), {href, download: name}).click()
  // The browser reads it after the click has returned.
  setTimeout(() => URL.revokeObjectURL(href), 60_000)
  return true
}
