import type {Wechat} from './wechat'

/** A browser can't reach it. */
export const wechat: Wechat | undefined = undefined
