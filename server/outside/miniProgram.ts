/**
 * The workers' mini program in WeChat, where whoever runs this server has one. Its pages have the paths of the server's
 * own.
 */
export const workersProgram = () => ({
  appId: process.env.MINI_PROGRAM_ID ?? '',
  userName: process.env.MINI_PROGRAM_NAME ?? '',
})

/** Opens the page in the mini program, else at its own address. */
export const cardOf = (webPageUrl: string) => ({
  webPageUrl,
  path: webPageUrl.replace(/^https?:\/\/[^/]+\//, ''),
  userName: workersProgram().userName,
  miniProgramType: 0,
})
