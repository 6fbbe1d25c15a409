export type Value = number | string
export type Builders<Built = Uint8Array> = Record<string, (...values: any[]) => Built>

type Handing<B, R> = {[Name in keyof B]: B[Name] extends (...values: infer V) => unknown ? (...values: V) => R : never}

/** The same builders, but what each one builds is handed on. */
export function handing<Built, B extends Builders<Built>, R>(builders: B, on: (built: Built) => R) {
  const all = Object.entries(builders).map(([name, build]) => [name, (...values: unknown[]) => on(build(...values))])
  return Object.fromEntries(all) as Handing<B, R>
}

/** One line each, whatever the values hold: what stands behind a line's end, or an escape, would run as a command. */
export const lines = (...commands: string[]) =>
  commands.map(command => `${command.replace(/\p{Cc}+/gu, ' ')}\r\n`).join('')
