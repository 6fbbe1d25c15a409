/*
 * Makes a current browser lack built-in functions that older ones do not have, so that a page
 * relying on them fails in a test. The function is sent to the page as text and runs there before
 * the page's scripts, so it can use nothing from outside its own body, and it has to be installed
 * before the page is opened.
 */
import type {Page} from 'playwright-core'

/** Takes away what Chrome 100 or Safari 15 lack. */
export const asFiveYearsAgo = (page: Page) =>
  page.addInitScript(() => {
    const lists = ['at', 'findLast', 'findLastIndex', 'toSorted', 'toReversed', 'with']
    const world = globalThis as any
    // Two steps up from an array's iterator lies the prototype that built-in iterators share,
    // where helpers such as map and filter live.
    const iterator = Object.getPrototypeOf(Object.getPrototypeOf([].values()))
    // Only names that are strings are listed, so Symbol.iterator stays and for...of goes on
    // working.
    const steps = Object.getOwnPropertyNames(iterator).filter(name => name !== 'constructor')
    const gone: [object | undefined, string[]][] = [
      [Array, ['fromAsync']],
      [Array.prototype, [...lists, 'toSpliced']],
      [Object.getPrototypeOf(Uint8Array.prototype), lists],
      [Uint8Array, ['fromBase64', 'fromHex']],
      [Uint8Array.prototype, ['toBase64', 'toHex', 'setFromBase64', 'setFromHex']],
      [String.prototype, ['at', 'isWellFormed', 'toWellFormed']],
      [Object, ['hasOwn', 'groupBy']],
      [Map, ['groupBy']],
      [Map.prototype, ['getOrInsert', 'getOrInsertComputed']],
      [
        Set.prototype,
        [
          ...['union', 'intersection', 'difference', 'symmetricDifference'],
          ...['isSubsetOf', 'isSupersetOf', 'isDisjointFrom'],
        ],
      ],
      [Promise, ['withResolvers', 'try']],
      [iterator, steps],
      [RegExp, ['escape']],
      [AbortSignal, ['timeout', 'any']],
      [URL, ['canParse', 'parse']],
      [HTMLElement.prototype, ['inert', 'showPopover', 'hidePopover', 'popover']],
      [world.crypto, ['randomUUID']],
      [world.Navigator.prototype, ['locks']],
      [Intl, ['DurationFormat', 'Segmenter', 'supportedValuesOf']],
      [
        world,
        [
          ...['structuredClone', 'Iterator', 'requestIdleCallback', 'cancelIdleCallback', 'BroadcastChannel'],
          ...['OffscreenCanvas', 'BarcodeDetector', 'CompressionStream', 'DecompressionStream', 'scheduler'],
        ],
      ],
    ]
    // Owners this browser does not have are skipped, and deleting a name that is absent does no
    // harm.
    for (const [owner, names] of gone) if (owner) for (const name of names) Reflect.deleteProperty(owner, name)
  })
