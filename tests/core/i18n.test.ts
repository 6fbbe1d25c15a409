/*
 * Starts the i18n module anew for each case, with a device language and perhaps a stored choice,
 * and reads translated keys back. Storage is a map shared by the mock and the tests, so a test can
 * plant a choice and later see what was saved.
 */
import {beforeEach, expect, test, vi} from 'vitest'

const stored = new Map<string, unknown>()
vi.mock('@/core/storage', () => ({
  appStorage: {
    // A missing key rejects, so a first start without a choice goes through the failure path.
    load: async ({key}: {key: string}) => stored.get(key) ?? Promise.reject(new Error('nothing stored')),
    save: async ({key, data}: {key: string; data: unknown}) => void stored.set(key, data),
  },
}))

async function startApp(languageTag: string, kept?: string) {
  vi.stubGlobal('navigator', {language: languageTag})
  stored.clear()
  if (kept) stored.set('vuzavad-lngKey', kept)
  // Imported last: the device language and the stored choice must be in place before the module
  // looks for them.
  return import('@/core/i18n')
}

beforeEach(() => {
  vi.resetModules()
})

// A stored "locale" means following the device, while "Hans" overrides it. French has no texts of
// its own and gets the simplified Chinese ones.
test.each([
  ['zh-CN', undefined, '生产计划单'],
  ['zh-TW', undefined, '生產計劃單'],
  ['zh-Hant-HK', undefined, '生產計劃單'],
  ['en-US', undefined, 'Plan'],
  ['fr-FR', undefined, '生产计划单'],
  ['en-US', 'Hans', '生产计划单'],
  ['en-US', 'locale', 'Plan'],
])('a device set to %s with %s chosen', async (languageTag, kept, plan) => {
  const {languageDetected, localizeKey} = await startApp(languageTag, kept)
  await languageDetected
  expect(localizeKey('productionplan')).toBe(plan)
  // This key gives the simplified text in each case, also under English and traditional Chinese.
  expect(localizeKey('exploreModeState')).toBe('当前为体验模式状态')
})

test('a chosen language is kept as it was chosen', async () => {
  const {changeLanguage, languageDetected, localizeKey} = await startApp('en-US')
  await languageDetected
  await changeLanguage('Hant')
  expect(localizeKey('productionplan')).toBe('生產計劃單')
  await changeLanguage('locale')
  expect(localizeKey('productionplan')).toBe('Plan')
  // What is kept is "locale" itself, not the English it led to.
  expect(stored.get('vuzavad-lngKey')).toBe('locale')
})
