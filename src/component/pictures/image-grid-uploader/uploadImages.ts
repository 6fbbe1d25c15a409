import {alertConfirm} from '@/component/dialogs/alert'
import {busy, messageOf} from '@/component/dialogs/busy'
import {inputUnderway} from '@/component/dialogs/busy/underway'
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

type Upload = (file: LocalFile) => Promise<string>

/** A refusal concerns that one picture; anything else, a lost network for example, concerns them all. */
const isRefusal = (error: unknown): error is QXError => error instanceof QXError && error.errorCode !== undefined

/**
 * Sends pictures, all at once, under the busy sign. Those that the server refuses do not keep the others from being added.
 * What a lost network has kept is offered again, as it is: of a photo that was just taken there is no other. Nothing where
 * the user gives it up.
 */
export async function uploadImages(files: LocalFile[], upload: Upload): Promise<Outcome | undefined> {
  const docs = new Map<LocalFile, ImageDoc>()
  let refusal: string | undefined
  let left = files
  while (left.length) {
    const sent = await busy(() =>
      inputUnderway(Promise.allSettled(left.map(async file => readDoc(await upload(file))))),
    )
    if (!sent) return
    const lost: LocalFile[] = []
    let failure: unknown
    for (const [place, answer] of sent.value.entries()) {
      const file = left[place] as LocalFile
      if (answer.status === 'fulfilled') docs.set(file, answer.value)
      else if (isRefusal(answer.reason)) refusal ??= answer.reason.message
      else {
        failure ??= answer.reason
        lost.push(file)
      }
    }
    dropCopies(left.filter(file => !lost.includes(file)))
    left = lost
    if (lost.length && !(await isWantedAgain(failure))) {
      dropCopies(lost)
      return
    }
  }
  return {added: files.flatMap(file => docs.get(file) ?? []), refusal}
}

const isWantedAgain = (failure: unknown) =>
  alertConfirm(messageOf(failure), undefined, undefined, {
    title: '图片没有传上去',
    cancleTitle: '不用了',
    confirmTitle: '重试',
  })

function readDoc(text: string): ImageDoc {
  const {data, msg, code = 0} = JSON.parse(text)
  const uri = data?.h120?.[0]
  if (data?.id && uri) return {uri, org: data.org?.[0] ?? '', fileid: data.id}
  throw new QXError({message: msg || '上传文件失败', errorCode: Number(code), type: NetErrorType.requestSettingError})
}
