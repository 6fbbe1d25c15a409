import {DocSvc} from '@/core/doc/docSvc'
import {useGlobalData} from '@/core/inject'

/** WeChat fetches pictures itself: one that lies on this phone goes to the factory's server first. */
export async function webAddressOf(picture: string): Promise<string> {
  if (/^https?:/.test(picture)) return picture
  const {data} = JSON.parse(await useGlobalData(DocSvc).uploadImage(picture))
  return data.org[0]
}
