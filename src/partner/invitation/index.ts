import {busy, messageOf} from '@/component/dialogs/busy'
import {useGlobalData} from '@/core/inject'
import {atServer} from '@/core/session/atServer'
import {keepPicture} from '@/platform/share'
import type {MiniProgramCard} from '@/share/card'
import {ShareSvc, showsPictures} from '@/share/shareSvc'

type CardParams = Omit<MiniProgramCard, 'miniProgramType'> & {webPageUrl?: string; miniProgramType?: number}

type Invitation = {
  title: string
  /** Asks the server for the card's other fields. */
  params: () => Promise<{data?: CardParams}>
}

/** The same on every card, wherever the operator keeps it. */
const pictureAddress = () => atServer('join/picture.png', process.env.EXPO_PUBLIC_INVITATION_PICTURE)

/** Hands the messenger a card by which somebody joins through the mini program. The server's fields win. */
export async function shareInvitation({title, params}: Invitation) {
  const answer = await busy(params)
  if (!answer) return
  const {data = {}} = answer.value
  const picture = pictureAddress()
  const keep = () => keepPicture(picture, 'temp.jpg').catch(error => qxlog(`invitation picture: ${messageOf(error)}`))
  const path = showsPictures ? await keep() : undefined
  if (showsPictures && !path) return
  useGlobalData(ShareSvc).shareMiniProgram({
    title,
    webpageUrl: data.webPageUrl,
    ...(path && {thumImageUrl: picture, hdImageDataFilePath: path}),
    ...data,
    miniProgramType: String(data.miniProgramType ?? ''),
  })
}
