import {File, Paths} from 'expo-file-system'

/** Puts the file into the app's own folder, in place of one of that name. */
export async function download(url: string, name: string): Promise<{status: number; content: Uint8Array}> {
  const answer = await fetch(url)
  const content = new Uint8Array(await answer.arrayBuffer())
  if (answer.ok) await new File(Paths.document, name).write(content)
  return {status: answer.status, content}
}
