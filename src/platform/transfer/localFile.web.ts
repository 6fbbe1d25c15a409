import type {LocalFile} from './localFile'

export type {LocalFile} from './localFile'

export async function localFileContent({uri, name, type}: LocalFile): Promise<Blob> {
  const content = await (await fetch(uri)).blob()
  return new File([content], name, {type: type ?? content.type})
}
