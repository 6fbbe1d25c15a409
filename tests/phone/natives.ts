import {globSync, readFileSync} from 'node:fs'

export type Platform = 'android' | 'ios'

const sources = {
  android: '{android,ReactAndroid}/**/*.{kt,java}',
  ios: '{ios,apple,React,ReactCommon,Libraries}/**/*.{m,mm,swift,h}',
}

/** What no native source that a build links knows, a phone doesn't have either. */
export function nativesOf(platform: Platform) {
  const words = new Set<string>()
  for (const file of globSync(`{node_modules/*,node_modules/@*/*,modules/*}/${sources[platform]}`))
    for (const [word] of readFileSync(file, 'utf8').matchAll(/\w+/g)) words.add(word)
  return (name: string) => words.has(name) || words.has(`${name}Module`) || words.has(`Native${name}Spec`)
}
