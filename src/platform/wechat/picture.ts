import {File, Paths} from 'expo-file-system'
import {resizeImage} from '@/platform/image-resizer'

/** What WeChat takes beside a link, on a card and as a picture of its own: pixels, and bytes. */
export const limits = {
  link: {maxWidth: 240, maxHeight: 240, most: 32_000},
  card: {maxWidth: 1000, maxHeight: 800, most: 128_000},
  // WeChat takes more, but not all that an app may hand another on Android.
  picture: {maxWidth: 2000, maxHeight: 4000, most: 500_000},
}

/** Nobody waits longer for a picture before he may choose a friend. */
const longest = 10_000

async function onThisPhone(picture: string): Promise<string> {
  if (!/^https?:/.test(picture)) return picture
  const late = new Promise<never>((_, fail) => setTimeout(() => fail(new Error('no answer')), longest))
  const file = File.downloadFileAsync(picture, new File(Paths.cache, 'wechat.jpg'), {idempotent: true})
  return (await Promise.race([file, late])).uri
}

/** Where a copy of the picture lies that WeChat takes. Rejects where there is no picture. */
export async function fittingPicture(picture: string, {most, ...size}: typeof limits.link): Promise<string> {
  const uri = await onThisPhone(picture)
  for (let quality = 0.9; ; quality -= 0.2) {
    const {file, size: bytes} = await resizeImage({uri, name: 'wechat.jpg'}, {...size, quality})
    if (bytes <= most) return file.uri
    if (quality < 0.3) throw new Error(`${bytes} bytes are too many for WeChat`)
  }
}
