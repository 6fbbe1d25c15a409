import {spawnSync} from 'node:child_process'

/** Each by itself, and all to the end, also when one finds something too slow. */
const results = ['server', 'grid', 'firstScreen', 'labels'].map(name => {
  console.log(`\n${name}`)
  return spawnSync('tsx', [`bench/${name}.ts`], {stdio: 'inherit'}).status === 0
})
process.exitCode = results.every(Boolean) ? 0 : 1
