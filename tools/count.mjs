// Prints the runner's own count of tests.
import {readFileSync} from 'node:fs'

const {numPassedTests, numFailedTests, numFailedTestSuites, testResults} = JSON.parse(
  readFileSync(process.argv[2], 'utf8'),
)
// A file that can't even be loaded has no tests to count, and yet has failed.
const broken = testResults.filter(file => file.status === 'failed' && !file.assertionResults.length).length
console.log(`${numPassedTests} passed, ${numFailedTests + broken} failed`)
if (!numPassedTests || (numFailedTestSuites && !numFailedTests && !broken)) process.exit(1)
