export type SharedFile = {
  url: string
  /** As the receiver sees it, with its ending; made by `fileNameOf`. */
  name: string
  type: string
}

/** A title holds what users have typed; a file's name may lead to no other folder and must not be hidden. */
export function fileNameOf(title: string, ending: string) {
  const name = title
    .trim()
    .replace(/[/\\:*?"<>|\p{Cc}]/gu, '_')
    .replace(/^\.+/, dots => '_'.repeat(dots.length))
  // File systems take 255 bytes; a Chinese sign has three.
  return `${name.slice(0, 80) || '_'}.${ending}`
}
