import {setStringAsync} from 'expo-clipboard'
import {saveToAlbum} from '@/platform/album'
import {fetchContent} from '@/platform/web-file'
import type {Share} from './share'

/** The browser's own sheet where it has one. Otherwise the link is copied, and pictures are saved. */
export const share: Share = async ({title, text, url, pictures = []}) => {
  const content = {title, text, ...(url ? {url} : {files: await Promise.all(pictures.map(asFile))})}
  if (navigator.canShare?.(content)) {
    const failure = await navigator.share(content).then(
      () => undefined,
      (error: Error) => error.name,
    )
    if (!failure) return 'shared'
    if (failure === 'AbortError') return 'cancelled'
  }
  if (url) {
    if (!(await setStringAsync(url))) throw new Error('the link could not be copied')
    return 'copied'
  }
  for (const picture of pictures) await saveToAlbum(picture, nameOf(picture))
  return 'saved'
}

const nameOf = (address: string) => (/^(data|blob):/.test(address) ? 'share.png' : (address.split('/').at(-1) ?? ''))

async function asFile(address: string) {
  const content = await fetchContent(address)
  return new File([content], nameOf(address), {type: content.type})
}

/** A browser has no folder of its own, but pictures from the web stay where they are. */
export const keepPicture = async (url: string, _name: string, _most?: number) => url
