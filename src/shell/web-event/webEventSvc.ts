import {messageOf} from '@/component/dialogs/busy'
import {Toast} from '@/component/dialogs/toast'
import {useGlobalData} from '@/core/inject'
import {singletonStore} from '@/core/store'
import {ShareSvc} from '@/share/shareSvc'
import {AppMarketEventType, messageEvent, type PageMessage, type PageMessageEvent, readMessage} from './pageMessage'

export type Navigator = {navigate: (route: string, params?: object) => void}

/** Does what a page has posted, or says why it can't be done. */
export function hearPage(message: string, onParsed: (message: PageMessage) => void, navigation?: Navigator) {
  try {
    useGlobalData(WebEventSvc).handleEvent(messageEvent(message), onParsed, navigation)
  } catch (error) {
    Toast.show(messageOf(error), 2)
  }
}

/** Does for a web page what a page can't do by itself. */
@singletonStore
export class WebEventSvc {
  constructor(private shareSvc: ShareSvc) {}

  /** Hands the message to `onParsed` before it acts on it. Throws what the caller shows. */
  handleEvent(event: PageMessageEvent, onParsed: (message: PageMessage) => void = () => {}, navigation?: Navigator) {
    const message = readMessage(event)
    if (!message) return
    onParsed(message)
    this.act(message, navigation)
  }

  private act({eventType, data = {}}: PageMessage, navigation?: Navigator) {
    switch (eventType) {
      case AppMarketEventType.openWxMiniProgram:
        return this.shareSvc.launchMiniProgram(
          {userName: data.userName, path: data.path, miniProgramType: data.miniprogramType},
          isOpened => isOpened || Toast.show('请检查是否安装微信', 2),
        )
      case AppMarketEventType.shareWxMoments:
        return this.shareSvc.shareNetImg({type: 2, shareImgUrl: data.streamUrl, shareDesc: ''})
      case AppMarketEventType.saveImage:
        return this.shareSvc.saveImage(data.streamUrl)
      case AppMarketEventType.openFullScreenH5:
        if (!navigation) return
        if (!/^https:\/\//i.test(data.url)) throw new Error('只能打开以https://开头的网页')
        return navigation.navigate('WebViewScreen', {url: data.url})
    }
  }
}
