import {globSync, readFileSync} from 'node:fs'

const packages = '{node_modules/*,node_modules/@*/*,modules/*}/{android,ReactAndroid}/**/*.{kt,java}'

/** All words in the native sources that an Android build links. */
const words = new Set<string>()
for (const file of globSync(packages)) for (const [word] of readFileSync(file, 'utf8').matchAll(/\w+/g)) words.add(word)

/** What no native source knows a phone doesn't have either. */
export const isNative = (name: string) =>
  words.has(name) || words.has(`${name}Module`) || words.has(`Native${name}Spec`)
