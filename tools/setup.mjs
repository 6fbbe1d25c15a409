// Runs before `npm start` and `npm test`, on whatever Node the machine has: installs what is missing.
import {execSync} from 'node:child_process'
import {existsSync, statSync} from 'node:fs'

const run = command => execSync(command, {stdio: 'inherit'})
const installed = 'node_modules/.package-lock.json'

if (!existsSync(installed) || statSync(installed).mtimeMs < statSync('package-lock.json').mtimeMs) run('npm ci')

if (process.argv[2] === 'browser' && !existsSync('/usr/bin/chromium')) {
  if (process.getuid?.() === 0) run('apt-get update -q && apt-get install -qy chromium fonts-noto-cjk')
  else run('npx playwright-core install chromium')
}
