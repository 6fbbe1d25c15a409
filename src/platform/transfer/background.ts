import type {LocalFile} from './localFile'
import type {Answer, Transfer} from './transfer'

type Upload = Omit<Transfer, 'body'> & {
  file: LocalFile
  /** The further fields of a form that holds the file; without them the file goes alone. */
  form?: Record<string, string>
}

/** Uploads that go on when the app leaves the screen. Only an iPhone stops the others. */
export const uploadInBackground: ((upload: Upload) => Promise<Answer>) | undefined = undefined
