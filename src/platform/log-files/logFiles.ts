/** Where log texts are kept: named texts that grow at their end. */
export type LogFiles = {
  /** Sizes are in characters or bytes, whichever is at hand: they only serve to keep the logs small. */
  list(): Promise<{name: string; size: number}[]>
  append(name: string, text: string): Promise<void>
  /** The whole text; empty when there is none of that name. */
  read(name: string): Promise<string>
  remove(name: string): Promise<void>
}
