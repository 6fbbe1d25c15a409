import {BaseDataApi, type CodeList, UserApi} from '@/core/api'
import {DocSvc} from '@/core/doc/docSvc'
import {singleton} from '@/core/inject'

/** One entry of a fixed code list: `code` is sent, `value` is shown. */
export type DirectCode = {code: number; value: string}

/** What the server is asked once for between sign-in and sign-out. Neither method rejects. */
@singleton()
export class CacheSvc {
  private codeLists = new Map<string, readonly DirectCode[]>()
  private companyPicture = ''

  constructor(
    private baseDataApi: BaseDataApi,
    private userApi: UserApi,
    private docSvc: DocSvc,
  ) {}

  /** Empty when the list can't be had now; the next call asks again. */
  async fetchDirectCodes(domain: CodeList): Promise<readonly DirectCode[]> {
    const known = this.codeLists.get(domain)
    if (known) return known
    try {
      const {options} = (await this.baseDataApi.fetchDirectCodes({domain})).data
      if (options) this.codeLists.set(domain, options)
      return options ?? []
    } catch (error) {
      logFailure(error)
      return []
    }
  }

  /** The address of the company's small picture, for share cards; empty when it has none. */
  async headDocId(refresh = false): Promise<string> {
    if (this.companyPicture && !refresh) return this.companyPicture
    try {
      const {data} = await this.userApi.companyInfo()
      const [picture] = this.docSvc.getImageUrlsByArr(data?.qzDocCaptions?.headDocId)
      this.companyPicture = picture?.uri ?? ''
      return this.companyPicture
    } catch (error) {
      logFailure(error)
      return ''
    }
  }
}

const logFailure = (error: unknown) => qxlog(`error is ${error instanceof Error ? error.message : error}`)
