/** Each label of a job with its own commands. A job of another language is one piece. */
export const labelsOf = (commands: string) => commands.match(/.*?^PRINT\r?\n/gms) ?? [commands]
