/** A busy machine misses a line by a little; what misses it by so many times is too slow on any. */
const byFar = 2

type Unit = 'ms' | 'times' | 'requests a second'

/**
 * Says what was measured beside its line, in the same unit. Only what misses it by far ends the run red, and nothing
 * `byClock`: that says as much of who else is on the machine.
 */
export function judge(what: string, measured: number, line: number, unit: Unit = 'ms', byClock = false) {
  // Of a speed more is better.
  const times = unit === 'requests a second' ? line / measured : measured / line
  const verdict = times <= 1 ? '      ' : times <= byFar ? 'over  ' : 'MISSED'
  const shown = (value: number) => value.toFixed(value < 10 ? 2 : 0)
  console.log(
    `${verdict} ${what}: ${shown(measured)} ${unit}${byClock ? ' by the clock' : ''}; its line is ${shown(line)}`,
  )
  if (!(times <= byFar || byClock)) process.exitCode = 1
}
