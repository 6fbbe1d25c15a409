import {expect, vi} from 'vitest'
import type {Phone} from './app'

/** What stands on the screen in front, piece by piece; the screens below it stay in the page, hidden. */
const textsOf = ({page}: Phone) =>
  page.evaluate(() => {
    const texts: string[] = []
    const nodes = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
    while (nodes.nextNode()) {
      const {parentElement, textContent} = nodes.currentNode
      // Without the places where a long text may be broken.
      const text = textContent?.trim().replace(/[：:]$|\u200b/g, '')
      if (!text || !parentElement?.checkVisibility({visibilityProperty: true})) continue
      if (!parentElement.closest('[inert], [aria-hidden=true], script, style')) texts.push(text)
    }
    return texts
  })

/**
 * A swipe, a drag or a turn of the wheel, and what it has to bring about: done again until it has. A page that is still busy
 * doesn't feel the first one.
 */
export const repeat = (gesture: () => Promise<void>) => vi.waitFor(gesture, {timeout: 60_000, interval: 100})

/** "¥12,337.8" as 12337.8, "1283 米" and "1283米" as 1283. */
export const numberIn = (text = '') => Number(text.replace(/[¥,]|(?<=\d)\D+$/g, ''))

/** To use a phone as people do: by what they read on it. */
export function handsOn(phone: Phone) {
  const {page} = phone
  const button = (name: string | RegExp) => page.getByRole('button', {name, exact: true}).last()
  /** The text behind some others, each of which is looked for after the one before: a name, a figure's title. */
  async function behind(...words: string[]) {
    const texts = await textsOf(phone)
    let place = -1
    for (const word of words) {
      place = texts.indexOf(word, place + 1)
      if (place < 0) return
    }
    return texts[place + 1]
  }
  return {
    button,
    press: (name: string | RegExp) => button(name).click(),
    /** What reads so on the screen in front. */
    text: (name: string | RegExp) => page.getByText(name, {exact: true}).filter({visible: true}).last(),
    texts: () => textsOf(phone),
    tab: (name: string) => page.getByRole('tab', {name, exact: true}).last().click(),
    title: (name: string) => page.getByRole('heading', {name, exact: true}).last().waitFor(),
    sheet: (name: string) => page.getByRole('dialog', {name, exact: true}).last().waitFor(),
    field: (name: string) => page.getByRole('textbox', {name, exact: true}).last(),
    behind,
    /** The number there, once it has come. */
    async figure(...words: string[]) {
      await expect.poll(() => behind(...words), {message: words.join(' ')}).toMatch(/^-?¥?[\d,.]+\D*$/)
      return numberIn(await behind(...words))
    },
    /** Waits until that number stands there. */
    shows: (words: string[], value: number) =>
      expect.poll(async () => numberIn(await behind(...words)), {message: words.join(' ')}).toBe(value),
    async confirm(name = '确定') {
      const dialog = page.getByRole('alertdialog').last()
      // Another one may follow at once.
      const present = await dialog.elementHandle()
      await dialog.getByRole('button', {name, exact: true}).click()
      await present?.waitForElementState('hidden')
    },
  }
}
