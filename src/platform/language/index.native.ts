import {getLocales} from 'expo-localization'

/** The first language the user has set. */
export function systemLanguage() {
  const locale = getLocales()[0]
  return {language: locale?.languageCode, script: locale?.languageScriptCode, region: locale?.regionCode}
}
