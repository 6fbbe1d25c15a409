import {UserApi} from '@/core/api'
import {DocSvc, type ImageUrlItem} from '@/core/doc/docSvc'
import {PermissionSvc} from '@/core/permissionSvc'
import {hostedPage} from '@/core/session/hostedPages'
import {UserStore} from '@/core/session/userStore'
import {store} from '@/core/store'
import {helpEntry, notWhileExploring, type SettingEntry, settingEntries, shortcuts} from './entries'

@store
export class MineStore {
  /** The company's picture. */
  headImageUrls: ImageUrlItem[] = []

  constructor(
    public userStore: UserStore,
    private permissionSvc: PermissionSvc,
    private userApi: UserApi,
    private docSvc: DocSvc,
  ) {}

  async fetchData() {
    const {data} = await this.userApi.companyInfo({})
    if (data) this.setHeadImage(this.docSvc.getImageUrlsByArr(data.qzDocCaptions?.headDocId))
  }
  private setHeadImage(pictures: ImageUrlItem[]) {
    this.headImageUrls = pictures
  }

  get usersModule() {
    return shortcuts.map(({right, ...entry}) => ({...entry, show: this.permissionSvc.hasPermission(right.id)}))
  }

  get dataSource() {
    const group1 = settingEntries.filter(({onlyFor}) => !onlyFor || this.isFor(onlyFor)).map(this.asRow)
    return [
      {key: 'group1', data: group1},
      {key: 'group2', data: [this.asRow(helpEntry(this.helpUrl))]},
    ]
  }

  private isFor(onlyFor: NonNullable<SettingEntry['onlyFor']>) {
    return onlyFor === 'generalManager' ? this.userStore.isGM : this.permissionSvc.hasPermission(onlyFor.id)
  }

  private asRow({right, ...entry}: SettingEntry) {
    return {
      ...entry,
      may: !right || this.permissionSvc.hasPermission(right.id),
      disabled: !!this.userStore.isExploreMode && notWhileExploring.includes(entry.key),
    }
  }

  /** The app stores' reviewer is no factory. */
  get canCompleteCompany() {
    return this.userStore.isGM && !this.userStore.isReviewer
  }

  get helpUrl() {
    return `${hostedPage('help').url}#/helpCenter/doc/MzUy?productCode=2000`
  }
}
