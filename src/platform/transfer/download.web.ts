/** A browser has no folder for it. */
export async function download(url: string, _name: string): Promise<{status: number; content: Uint8Array}> {
  const answer = await fetch(url)
  return {status: answer.status, content: new Uint8Array(await answer.arrayBuffer())}
}
