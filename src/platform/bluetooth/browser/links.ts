import type {PrinterDevice} from 'print-module/engine/types'

/** A way from a browser to printers. Each call rejects with a sentence. */
export type Links = {
  /** Answers those in reach, or the one that the user has chosen in the browser's own list. */
  search: () => Promise<PrinterDevice[]>
  connect: (id: string) => Promise<PrinterDevice>
  write: (id: string, bytes: Uint8Array) => Promise<void>
  disconnect: (id: string) => Promise<void>
}

/** What printers do by themselves. */
export type Heard = {
  dropped: (id: string) => void
  data: (id: string, bytes: Uint8Array) => void
}
