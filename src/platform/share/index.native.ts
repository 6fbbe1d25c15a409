import {File, Paths} from 'expo-file-system'
import {shareAsync} from 'expo-sharing'
import {Platform, Share as ShareSheet} from 'react-native'
import {resizeImage} from '@/platform/image-resizer'
import type {Share} from './share'

/** The phone's own sheet, on which the user picks the app and the friend. */
export const share: Share = async ({title, text, url, pictures = []}) => {
  if (!url) {
    for (const picture of pictures) await shareAsync(await onThisPhone(picture))
    return 'shared'
  }
  const message = [title, text, url].filter(Boolean).join('\n')
  // An iPhone doesn't offer WeChat for a text, only for a link alone: the page itself says what it is.
  const {action} = await ShareSheet.share(Platform.OS === 'ios' ? {url} : {title, message}, {subject: title})
  return action === ShareSheet.dismissedAction ? 'cancelled' : 'shared'
}

async function onThisPhone(picture: string) {
  if (!/^https?:/.test(picture)) return picture.startsWith('/') ? `file://${picture}` : picture
  return (await File.downloadFileAsync(picture, new File(Paths.cache, 'share.png'), {idempotent: true})).uri
}

const small = {maxWidth: 250, maxHeight: 250, quality: 0.8}

/** Keeps a picture in the app's own folder and answers its path. One of more bytes than `most` is made small. */
export async function keepPicture(url: string, name: string, most = Number.POSITIVE_INFINITY): Promise<string> {
  const file = await File.downloadFileAsync(url, new File(Paths.document, name), {idempotent: true})
  if ((file.size ?? 0) > most) {
    const {file: smaller} = await resizeImage({uri: file.uri, name}, small)
    await file.write(await new File(smaller.uri).bytes())
  }
  return file.uri.replace('file://', '')
}
