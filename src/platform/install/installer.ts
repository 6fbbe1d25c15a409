/** A new version of the app, on its way to the system's own installer. */
export type Installer = {
  /** Asks the user, on phones that want that before a package is stored. */
  mayStore: () => Promise<boolean>
  /** Into the app's own folder, in place of an earlier one. Answers where it lies; rejects unless all of it has come. */
  download: (
    url: string,
    name: string,
    options: {onProgress: (written: number, total: number) => void; signal: AbortSignal},
  ) => Promise<string>
  /** Whether it is a version of this very app, signed by its maker. */
  isGenuine: (file: string) => Promise<boolean>
  remove: (file: string) => void
  /** Rejects with a sentence for the user. */
  open: (file: string) => Promise<void>
}
