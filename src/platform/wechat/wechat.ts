/** To one friend or group, or where all friends see it. */
export type Audience = 'friend' | 'moments'

/** Names a page of a mini program. `type`: 0 as released, 1 in development, 2 on trial. */
export type MiniProgram = {userName: string; path: string; type: number}

type Described = {title?: string; text?: string; picture?: string}

/**
 * To be asked only where it is installed. Pictures are given by their web address or their place on this phone; links
 * and cards go out without one that can't be had. What sends or opens something answers whether WeChat has taken it:
 * whether the user then sends it on, it doesn't tell.
 */
export type Wechat = {
  isInstalled: () => Promise<boolean>
  sendLink: (link: Described & {url: string}, to: Audience) => Promise<boolean>
  sendPicture: (picture: string, to: Audience) => Promise<boolean>
  /** `url` is for those whose WeChat can't open the mini program. */
  sendProgram: (card: Described & MiniProgram & {url: string}) => Promise<boolean>
  openProgram: (program: MiniProgram) => Promise<boolean>
}
