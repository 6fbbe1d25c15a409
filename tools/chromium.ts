import {existsSync} from 'node:fs'
import {chromium} from 'playwright-core'

const ofTheSystem = '/usr/bin/chromium'

/** The browser of tests and measurements, wherever `tools/setup.mjs` has put it. */
export const chromiumPath = existsSync(ofTheSystem) ? ofTheSystem : chromium.executablePath()
