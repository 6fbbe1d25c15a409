import {openLayer} from '@/component/dialogs/overlay/layers'
import {Toast} from '@/component/dialogs/toast'
import {ProduceApi} from '@/core/api'
import {container, useGlobalData} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {UserStore} from '@/core/session/userStore'
import {pictureOfHtml} from '@/platform/html-picture'
import type {MiniProgramCard} from './card'
import {ShareSvc, showsPictures} from './shareSvc'

const card = {width: 420, height: 336}

const {process, order} = permissionMap.workbench

/** The bill says what the work is paid. */
export const mayShareOutBill = () =>
  [process.processOutSource, order.productorder].some(({id}) => useGlobalData(PermissionSvc).hasPermission(id))

async function cardOf(id: number | string): Promise<MiniProgramCard | undefined> {
  const {data} = await container.resolve(ProduceApi).shareProcessOutBillParam({id})
  const {extProps, userName, webPageUrl, miniProgramType, path} = data
  const log = (error: string) => qxlog(`图片html加载失败,单据id:${id},错误信息:${error}`)
  const made = {
    title: `${useGlobalData(UserStore).user.tenantName ?? ''}向您下了一笔订单，快去接单吧~`,
    platformType: '1',
    miniProgramType: String(miniProgramType),
    userName,
    webpageUrl: webPageUrl,
    path,
  }
  if (!showsPictures) return made
  const picture = extProps?.coverHtml && (await pictureOfHtml(extProps.coverHtml, card, openLayer, log))
  // An emulator draws none.
  if (!picture) return
  return {
    ...made,
    thumImageUrl: picture.startsWith('/') ? `file://${picture}` : picture,
    hdImageDataFilePath: picture,
  }
}

/** Tells a factory or worker of the work that an outsourcing bill gives him: a card with the bill behind it. */
export async function shareOutBill(id: number | string) {
  const made = await cardOf(id).finally(Toast.loading())
  if (made) await useGlobalData(ShareSvc).shareMiniProgram(made)
}
