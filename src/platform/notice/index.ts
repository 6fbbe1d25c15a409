/** What the phone shows of the app while another is in front. A browser shows nothing. */
export type Notice = {show: (text: string) => Promise<unknown>; hide: () => Promise<unknown>}

export const notice: Notice = {show: async () => {}, hide: async () => {}}
