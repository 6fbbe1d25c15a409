import {Platform} from 'react-native'
import {messageOf} from '@/component/dialogs/busy'
import {Toast} from '@/component/dialogs/toast'
import {UserStore} from '@/core/session/userStore'
import {singletonStore} from '@/core/store'
import {saveToAlbum} from '@/platform/album'
import {share} from '@/platform/share'
import type {Shared} from '@/platform/share/share'
import {wechat} from '@/platform/wechat'
import type {Wechat} from '@/platform/wechat/wechat'
import {billCard, type MiniProgramCard, type SharedBill} from './card'
import {showCard} from './cardDialog'
import {tellOfInner} from './innerAddress'
import {refreshLogo} from './logo'

type Done = () => void
type Picture = {type?: number; shareImgUrl: string; shareDesc?: string}
type Link = {type?: number; shareUrlLink: string; shareThumbUrl?: string; shareTitle?: string; shareDesc?: string}

type Program = {userName?: string; path?: string; miniProgramType?: string | number}

/** The kind comes as a text or not at all, also from hosted pages. */
const programOf = ({userName = '', path = '', miniProgramType}: Program) => ({
  userName,
  path,
  type: [1, 2].find(kind => kind === Number(miniProgramType)) ?? 0,
})

/** Bytes that an iPhone's WeChat takes for a card's picture. */
const largestLogo = Platform.OS === 'ios' ? 128_000 : undefined

const generalLogo = process.env.EXPO_PUBLIC_SHARE_LOGO

/** Where the system's own sheet shares a link nobody sees a picture beside it: it isn't worth waiting for. */
export const showsPictures = Platform.OS === 'web' || !!wechat

const toldTo = {shared: '', cancelled: '', copied: '链接已复制，可粘贴发送给好友', saved: '图片已保存，可发送给好友'}

async function shareThis(content: Shared, done?: Done) {
  try {
    if (!content.url && !content.pictures?.length) throw new Error('neither a link nor a picture')
    const outcome = await share(content)
    if (toldTo[outcome]) Toast.show(toldTo[outcome])
    done?.()
    if (outcome !== 'cancelled') await tellOfInner(content.url)
  } catch (error) {
    qxlog(`share: ${messageOf(error)}`)
    // Browsers share and copy only right after a tap: where the link took longer to come the user taps once more.
    if (Platform.OS === 'web' && content.url) await showCard({title: content.title, url: content.url})
    else Toast.show('分享失败，请重试')
  }
}

/** Whether WeChat did it. A build without its app id has none, and a phone may have none either. */
async function didWechat(work: (wechat: Wechat) => Promise<boolean>) {
  try {
    return !!wechat && (await wechat.isInstalled()) && (await work(wechat))
  } catch (error) {
    qxlog(`wechat: ${messageOf(error)}`)
    return false
  }
}

async function shareInWechat(work: (wechat: Wechat) => Promise<boolean>, content: Shared, done?: Done) {
  if (!(await didWechat(work))) return shareThis(content, done)
  done?.()
  await tellOfInner(content.url)
}

const moments = 2
const audienceOf = (type?: number) => (type === moments ? 'moments' : 'friend')

export const shareLocalImage = ({type, shareImgUrl, shareDesc}: Picture, done?: Done) =>
  shareInWechat(
    ({sendPicture}) => sendPicture(shareImgUrl, audienceOf(type)),
    {text: shareDesc, pictures: [shareImgUrl]},
    done,
  )

/**
 * What leaves the app for a friend, and pictures for the album. Where WeChat can't be asked the system shares links and
 * pictures with any app, and a mini program's card goes out as the link that it carries.
 */
@singletonStore
export class ShareSvc {
  /** Paths of the pictures on cards that bring none of their own. */
  miniprogramLogo?: string
  shopMiniprogramLogo?: string

  constructor(private userStore: UserStore) {}

  /** WeChat hears of this app when something is first shared, which nobody can do before he has agreed. */
  initAfterAgreePrivacyAgreement() {}

  /** Settles when WeChat has the link, or the system is asked: until then nothing shows that it was pressed. */
  async shareUrlLink(
    {type, shareUrlLink: url, shareThumbUrl: picture, shareTitle: title, shareDesc: text}: Link,
    done?: Done,
  ) {
    const link = {title, text, url}
    if (await didWechat(({sendLink}) => sendLink({...link, picture}, audienceOf(type)))) done?.()
    else shareThis(link, done)
  }
  shareBoard({text, img, url, title}: {text?: string; img?: string; url?: string; title?: string}, done?: Done) {
    shareThis({title, text, url, pictures: img ? [img] : []}, done)
  }
  shareNetImg(picture: Picture, done?: Done) {
    shareLocalImage(picture, done)
  }
  shareImageURLs(pictures: string[], done?: Done) {
    shareThis({pictures}, done)
  }

  /** The caller's fields win over the logo. Settles when the card has been handed over, or could not be. */
  async shareMiniProgram(card: MiniProgramCard, done: Done = () => {}) {
    const logo = this.shopMiniprogramLogo || this.miniprogramLogo
    const {
      title,
      desc: text,
      webpageUrl: url,
      hdImageDataFilePath: picture,
      ...program
    } = {hdImageDataFilePath: logo, ...card}
    if (Platform.OS === 'web' && url) return showCard({title, url, picture}).then(done)
    await shareInWechat(
      async ({sendProgram, sendLink}) => {
        if (!url) return false
        const link = {title, text, url, picture}
        return program.userName ? sendProgram({...link, ...programOf(program)}) : sendLink(link, 'friend')
      },
      {title, text, url, pictures: picture ? [picture] : []},
      done,
    )
  }
  shareBillToMiniProgram(bill: SharedBill) {
    this.shareMiniProgram(billCard(this.userStore, bill))
  }
  shareBillWithPreviewImageToMiniProgram({image, ...bill}: SharedBill & {image: string}) {
    this.shareMiniProgram({...billCard(this.userStore, bill), hdImageDataFilePath: image})
  }

  /** Tells `done` whether it was opened. */
  async launchMiniProgram(program: Program, done: (isOpened: boolean) => void) {
    done(await didWechat(({openProgram}) => openProgram(programOf(program))))
  }
  launchShopMiniProgram(program: Program, done: (isOpened: boolean) => void = () => {}) {
    this.launchMiniProgram(program, done)
  }
  async isInstall(_platform: number, done: (isInstalled: boolean) => void = () => {}) {
    done(await didWechat(async () => true))
  }

  async saveImageURLs(addresses: string[]) {
    for (const address of addresses) await saveImage(address, '图片已保存至相册')
  }
  async saveImage(address: string) {
    Toast.loading()
    await saveImage(address, '图片保存成功')
  }

  async setup() {
    await refreshLogo(generalLogo, {key: 'fetchMiniProgramLogoImage', name: 'relay.jpg'}, path =>
      this.setLogos({miniprogramLogo: path}),
    )
  }
  async fetchShopMiniProgramLogoImage() {
    const {mobile, shopDetailsMessage} = this.userStore.user
    const kept = {key: `${mobile}-fetchMiniProgramLogoImage1`, name: 'hfnshoplogo.png', most: largestLogo}
    await refreshLogo(shopDetailsMessage?.logoUrl, kept, path => this.setLogos({shopMiniprogramLogo: path}))
  }
  private setLogos(logos: Partial<ShareSvc>) {
    Object.assign(this, logos)
  }
}

async function saveImage(address: string, success: string) {
  try {
    const isSaved = await saveToAlbum(address, `${Date.now()}xg.png`)
    if (isSaved) await Toast.success(success, 1)
    else Toast.dismiss()
  } catch (error) {
    qxlog(`saveImage: ${messageOf(error)}`)
    Toast.show('保存失败，请重试')
  }
}
