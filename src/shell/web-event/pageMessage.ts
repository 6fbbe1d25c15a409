/** What a web page may ask of the app. */
export enum AppMarketEventType {
  openWxMiniProgram = 'openWxMiniProgram',
  shareWxMiniProgram = 'shareWxMiniProgram',
  saveImage = 'saveImage',
  closeApp = 'closeApp',
  shareWxMoments = 'shareWxMoments',
  openFullScreenH5 = 'openFullScreenH5',
  setPageTitle = 'setPageTitle',
  openNewWebPage = 'openNewWebPage',
}

export type PageMessage = {eventType?: AppMarketEventType; data?: any}

/** As a web view hands it over. */
export type PageMessageEvent = {nativeEvent: {data?: string}}

export const messageEvent = (data: string): PageMessageEvent => ({nativeEvent: {data}})

/** Pages also post plain words, which mean nothing to the app. */
export function readMessage({nativeEvent: {data}}: PageMessageEvent): PageMessage | undefined {
  const message = data?.includes('{') ? JSON.parse(data) : undefined
  return typeof message === 'object' && message !== null ? message : undefined
}
