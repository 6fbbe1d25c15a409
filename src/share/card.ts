import type {UserStore} from '@/core/session/userStore'

/** A page of a mini program, as a message shows it. */
export type MiniProgramCard = {
  title?: string
  desc?: string
  /** Names the mini program. */
  userName?: string
  /** For those who can't open the mini program. */
  webpageUrl?: string
  platformType?: string
  miniProgramType?: string
  path?: string
  /** A file's address. */
  thumImageUrl?: string
  /** The same file's path. */
  hdImageDataFilePath?: string
}

export type SharedBill = {title: string; pk: string | number; type: string | number}

/** Opens the bill in the mini program that the session names. */
export function billCard({miniprogamShareConfig: program, user}: UserStore, {title, pk, type}: SharedBill) {
  if (!program) throw new Error('暂不支持分享此单据')
  return {
    title: String(title),
    desc: '',
    userName: program.userName,
    webpageUrl: program.webPageUrl,
    platformType: '1',
    miniProgramType: String(program.miniProgramType),
    path: `${program.path}?sn=${user.sn}&epid=${user.epid}&pk=${pk}&type=${type}`,
  } satisfies MiniProgramCard
}
