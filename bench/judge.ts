/** A busy machine misses a line by a little; what misses it by so many times is too slow on any. */
const byFar = 2

/** Says what was measured beside its line, in the same unit. Only what misses it by far ends the run red. */
export function judge(what: string, measured: number, line: number, unit: 'ms' | 'times' | 'requests a second' = 'ms') {
  // Of a speed more is better.
  const times = unit === 'requests a second' ? line / measured : measured / line
  const verdict = times <= 1 ? '      ' : times <= byFar ? 'over  ' : 'MISSED'
  const shown = (value: number) => value.toFixed(value < 10 ? 2 : 0)
  console.log(`${verdict} ${what}: ${shown(measured)} ${unit}; its line is ${shown(line)}`)
  if (!(times <= byFar)) process.exitCode = 1
}
