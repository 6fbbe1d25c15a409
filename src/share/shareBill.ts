import type {ApiMethod} from '@/core/api'
import {CacheSvc} from '@/core/cacheSvc'
import {useGlobalData} from '@/core/inject'
import {ShareSvc} from '@/share/shareSvc'

/** Hands the link of a bill's page to somebody outside. */
export async function shareBill(share: ApiMethod | undefined, id: unknown) {
  // Both at once: a browser hands out nothing long after the tap.
  const [answer, picture] = await Promise.all([share?.({id}), useGlobalData(CacheSvc).headDocId()])
  if (!answer?.data?.share) throw new Error('获取分享内容失败!')
  const {url, title, desc} = answer.data.share
  await useGlobalData(ShareSvc).shareUrlLink({
    type: 1,
    shareUrlLink: url,
    shareThumbUrl: picture || process.env.EXPO_PUBLIC_SHARE_LOGO,
    shareTitle: title,
    shareDesc: desc,
  })
}
