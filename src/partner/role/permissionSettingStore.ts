import type {Id} from '@/component/screens/edit-screen'
import {StaffApi, UserApi} from '@/core/api'
import {merged} from '@/core/merged'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {refusalOf} from '@/core/request/errors'
import {SaveKey} from '@/core/saveKey'
import {UserStore} from '@/core/session/userStore'
import {store} from '@/core/store'
import {entryGroups} from '@/entries/workbench'

/** A function of the app, as roles are granted it. */
export type PermissionItem = {
  code: string
  value: string
  parentId: string
  childItems?: PermissionItem[]
  /** The role has it. */
  checked: boolean
  /** What lies below it fills the next column. */
  current: boolean
}

const {
  statistics,
  workbench: {basic, process},
} = permissionMap

/** Without the group's own right nobody sees what stands in it. */
const groups = [
  // Tabs of a screen that opens by another right.
  {right: basic.sizeManger, held: [basic.sizeGroup]},
  {right: process.processManage, held: [process.processFlow]},
  ...entryGroups.map(({right, items}) => ({right, held: items.map(entry => entry.right)})),
  {
    right: statistics.statistics,
    held: [
      statistics.productSum,
      statistics.processOut,
      statistics.fabricSum,
      statistics.accessoriesSum,
      statistics.planSum,
    ],
  },
]

/** The tabs, and the columns under them. What lies deeper is not shown, but follows its parents. */
const lastLevel = 4

/** The functions that a role may use: ticked here, kept by the server when they are saved. */
@store
export class PermissionSettingStore {
  id = ''
  hasPermissionIds: string[] = []
  /** What each level shows: the tabs first. Each column holds what lies below one entry of the column before it. */
  levels: PermissionItem[][] = []
  private isGeneralManager = false
  private saved = ''
  private saveKey = new SaveKey()

  constructor(
    private userStore: UserStore,
    private userApi: UserApi,
    private permissionSvc: PermissionSvc,
    private staffApi: StaffApi,
  ) {}

  setId(id: Id) {
    this.id = String(id)
  }
  get permissions() {
    return this.levels[0] ?? []
  }
  /** Before the tree has come it would be saved as a role without any right. */
  get canSave() {
    return this.permissions.length > 0 && this.permissionSvc.hasPermission(permissionMap.mine.roleManger.update.id)
  }
  /** Nobody grants or takes what he may not do himself; the general manager may everything. */
  canTick({code}: PermissionItem) {
    return this.canSave && (this.userStore.isGM || this.permissionSvc.hasPermission(code))
  }
  /** It gives the general manager every function again, which only he may do; the other roles stay as they are. */
  get canReset() {
    return this.canSave && this.userStore.isGM && this.isGeneralManager
  }
  get hasChanged() {
    return this.canSave && this.getAllSelectedTargetids().join() !== this.saved
  }

  async loadPermissions() {
    const codes = await this.permissionSvc.loadUserPermissionIdsByRole(this.id)
    if (this.userStore.isGM) this.setRole((await this.staffApi.roleDetail({id: this.id})).data)
    const {data} = await this.userApi.getPermissionTree()
    // Ticks are set there.
    if (data?.rows?.length) this.show(data.rows as PermissionItem[], codes ?? [])
  }
  private setRole(role?: {code?: string | null}) {
    this.isGeneralManager = role?.code === 'gm'
  }
  private show(tree: PermissionItem[], codes: string[]) {
    this.hasPermissionIds = codes.map(String)
    this.handleResult(tree)
    this.levels = [tree]
    this.saved = this.getAllSelectedTargetids().join()
    this.selectedOneItem(this.permissions[0], 0)
  }
  private handleResult(items: PermissionItem[] = []) {
    for (const item of items) {
      item.checked = this.hasPermissionIds.includes(String(item.code))
      item.current = false
      this.handleResult(item.childItems)
    }
  }

  selectedOneItem(item: PermissionItem | undefined, level: number) {
    if (!item || level === lastLevel || (!level && item.current)) return
    for (const other of this.levels[level] ?? []) other.current = other === item
    this.fill(level + 1, item.childItems)
    if (level < 2) this.selectedOneItem(this.levels[level + 1]?.[0], level + 1)
  }
  /** The columns behind show what lies below the first entry of the one before. */
  private fill(level: number, items: PermissionItem[] = []) {
    if (level > lastLevel) return
    this.levels[level] = items
    this.fill(level + 1, items[0]?.childItems)
  }

  /**
   * A function is granted and taken with all that lies below it; those above it are granted along, and then stay. A group
   * stays as long as something that stands in it is granted.
   */
  handleChildren(item: PermissionItem, level: number) {
    item.checked = !item.checked
    this.selectedAllSub(item.childItems, item.checked)
    let {parentId} = item
    for (let above = level - 1; above >= 0; above--) {
      const parent = this.levels[above]?.find(({code}) => code === parentId)
      if (!parent) return
      parent.checked ||= this.canTick(parent) && !!parent.childItems?.some(({checked}) => checked)
      parentId = parent.parentId
    }
    for (const {right, held} of groups) {
      const granted = new Set(this.getAllSelectedTargetids())
      if (!granted.has(right.id) && held.some(({id}) => granted.has(id))) this.grantAlone(right.id, this.permissions)
    }
  }
  /** With those above it, but without what lies below. */
  private grantAlone(code: string, items: PermissionItem[] = []): boolean {
    const found = items.find(item => item.code === code || this.grantAlone(code, item.childItems))
    if (found && this.canTick(found)) found.checked = true
    return !!found
  }
  private selectedAllSub(items: PermissionItem[] = [], checked: boolean) {
    for (const item of items) {
      if (this.canTick(item)) item.checked = checked
      this.selectedAllSub(item.childItems, checked)
    }
  }
  getAllSelectedTargetids(items: PermissionItem[] = this.permissions): string[] {
    return items.flatMap(({code, checked, childItems = []}) => [
      ...(checked ? [code] : []),
      ...this.getAllSelectedTargetids(childItems),
    ])
  }

  async savePositionPermissions() {
    const funcCodes = this.getAllSelectedTargetids()
    try {
      await this.saveKey.send({
        content: () => ({roleId: this.id, funcCodes, seen: this.hasPermissionIds.join()}),
        post: async (jsonParam, hashKey) => {
          await this.userApi.savePositionPermissions({jsonParam, hashKey})
          return jsonParam.funcCodes
        },
        change: this.keepAsSaved,
      })
    } catch (error) {
      if (refusalOf(error) === 'stale') await this.catchUp(funcCodes)
      throw error
    }
    this.keepAsSaved(funcCodes)
    const own = String(this.userStore.user.roleIds ?? '').split(',')
    if (own.includes(this.id)) await this.permissionSvc.refresh()
  }
  private keepAsSaved(codes: string[]) {
    this.hasPermissionIds = codes
    this.saved = codes.join()
  }
  /** Lays what was ticked here on top of what somebody else has saved meanwhile. */
  private async catchUp(mine: string[]) {
    const before = this.hasPermissionIds
    const theirs = (await this.permissionSvc.loadUserPermissionIdsByRole(this.id)).map(String)
    this.take(merged(before, theirs, mine), theirs)
  }
  private take(ticked: string[], theirs: string[]) {
    this.hasPermissionIds = theirs
    this.tick(this.permissions, new Set(ticked))
  }
  /** What is granted is granted with those above it. */
  private tick(items: PermissionItem[], codes: ReadonlySet<string>) {
    for (const item of items) {
      const {childItems = []} = item
      this.tick(childItems, codes)
      item.checked = codes.has(String(item.code)) || childItems.some(({checked}) => checked)
    }
  }
  /** The server's doing; the ticks that were not saved give way to what the role then has. */
  async initPositionPermissions() {
    await this.userApi.initPositionPermissions()
    await this.loadPermissions()
    // It may have given the user himself more.
    await this.permissionSvc.refresh()
  }
}
