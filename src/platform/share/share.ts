/** What another app is given: a link, or else pictures, by web address or by their place on this device. */
export type Shared = {title?: string; text?: string; url?: string; pictures?: string[]}

/** `copied` and `saved`: no app could be asked, so the user holds the link or the pictures and passes them on. */
type ShareOutcome = 'shared' | 'copied' | 'saved' | 'cancelled'

export type Share = (content: Shared) => Promise<ShareOutcome>
