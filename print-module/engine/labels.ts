/** Each label of a job with its own commands; together they are all of it. A job of another language is one piece. */
export function labelsOf(commands: string): string[] {
  const labels = commands.match(/.*?^PRINT\r?\n/gms) ?? []
  const rest = commands.slice(labels.reduce((sum, label) => sum + label.length, 0))
  const last = labels.pop() ?? ''
  return [...labels, last + rest]
}
