import {messageOf} from '@/component/dialogs/busy'
import {appStorage} from '@/core/storage'
import {keepPicture} from '@/platform/share'

/** Hands over the picture that was kept last time, then fetches it anew. Without an address there is none. */
export async function refreshLogo(
  address: string | undefined,
  {key, name, most}: {key: string; name: string; most?: number},
  use: (path?: string) => void,
) {
  if (!address) return use(undefined)
  try {
    use(await appStorage.load<string>({key}).catch(() => undefined))
    const path = await keepPicture(address, name, most)
    use(path)
    await appStorage.save({key, data: path})
  } catch (error) {
    qxlog(`${key}: ${messageOf(error)}`)
  }
}
