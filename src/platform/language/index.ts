/**
 * The first language the user has set, as `zh-Hant-HK`. Expo's way formats numbers in all of them as well, which keeps a
 * slow phone's first screen waiting.
 */
export function systemLanguage() {
  const [language, ...rest] = navigator.language.split('-')
  return {language, script: rest.find(part => part.length === 4), region: rest.find(part => part.length === 2)}
}
