// Runs before `npm start` and `npm test`, on whatever Node the machine has: installs what is missing.
import {execSync} from 'node:child_process'
import {existsSync, statSync} from 'node:fs'

function run(command) {
  try {
    execSync(command, {stdio: 'inherit'})
  } catch {
    console.error(`没有装好所需的软件，原因在上面：${command} 需要网络`)
    process.exit(1)
  }
}
const installed = 'node_modules/.package-lock.json'

// `npm ci` would begin by deleting all packages: without a network nothing would start any more.
if (!existsSync(installed) || statSync(installed).mtimeMs < statSync('package-lock.json').mtimeMs)
  run('npm install --no-save')

if (process.argv[2] === 'browser' && !existsSync('/usr/bin/chromium')) {
  if (process.getuid?.() === 0) run('apt-get update -q && apt-get install -qy chromium fonts-noto-cjk')
  else run('npx playwright-core install chromium')
}
