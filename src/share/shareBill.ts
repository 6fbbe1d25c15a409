import type {ApiMethod} from '@/core/api'
import {CacheSvc} from '@/core/cacheSvc'
import {useGlobalData} from '@/core/inject'
import {ShareSvc} from '@/share/shareSvc'

/** Hands the link of a bill's page to somebody outside. */
export async function shareBill(share: ApiMethod | undefined, id: unknown) {
  const {data} = (await share?.({id})) ?? {}
  if (!data?.share) throw new Error('获取分享内容失败!')
  const {url, title, desc} = data.share
  const shareThumbUrl = (await useGlobalData(CacheSvc).headDocId()) || process.env.EXPO_PUBLIC_SHARE_LOGO
  useGlobalData(ShareSvc).shareUrlLink({
    type: 1,
    shareUrlLink: url,
    shareThumbUrl,
    shareTitle: title,
    shareDesc: desc,
  })
}
