import {expect, vi} from 'vitest'

/** While `work` runs, requests never arrive; or the server does what it is asked, but its answers never come. */
export async function withBadNetwork(loses: 'answers' | 'requests', work: () => Promise<unknown>) {
  const server = fetch
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    if (loses === 'answers') await server(...request)
    throw new TypeError('Failed to fetch')
  })
  await work()
  vi.stubGlobal('fetch', server)
}

/** The server saves it, and the phone never hears of that. */
export const loseAnswer = (save: () => Promise<unknown>) =>
  withBadNetwork('answers', () => expect(save()).rejects.toThrow('网络'))
