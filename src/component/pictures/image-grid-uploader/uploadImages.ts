import type {ImageUrlItem} from '@/core/doc/docSvc'
import {NetErrorType, QXError} from '@/core/request/errors'
import {dropCopies} from '@/platform/image-picker/dropCopies'
import type {LocalFile} from '@/platform/transfer'

/** A picture of the server, as forms keep it. Its `fileid` is what is saved. */
export type ImageDoc = ImageUrlItem

type Outcome = {
  added: ImageDoc[]
  /** What the server said about a picture that it did not take. */
  refusal?: string
}

/** A refusal concerns that one picture; anything else, a lost network for example, concerns them all. */
const isRefusal = (error: unknown): error is QXError => error instanceof QXError && error.errorCode !== undefined

/** Sends pictures, all at once. Those that the server refuses do not keep the others from being added. */
export async function uploadImages(files: LocalFile[], upload: (file: LocalFile) => Promise<string>): Promise<Outcome> {
  const answers = await Promise.allSettled(files.map(async file => readDoc(await upload(file))))
  dropCopies(files)
  const outcome: Outcome = {added: []}
  for (const answer of answers) {
    if (answer.status === 'fulfilled') outcome.added.push(answer.value)
    else if (isRefusal(answer.reason)) outcome.refusal ??= answer.reason.message
    else throw answer.reason
  }
  return outcome
}

function readDoc(text: string): ImageDoc {
  const {data, msg, code = 0} = JSON.parse(text)
  const uri = data?.h120?.[0]
  if (data?.id && uri) return {uri, org: data.org?.[0] ?? '', fileid: data.id}
  throw new QXError({message: msg || '上传文件失败', errorCode: Number(code), type: NetErrorType.requestSettingError})
}
