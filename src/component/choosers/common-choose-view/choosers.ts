import type {ApiMethod} from '@/core/api'
import type {MaterialTitle} from '@/core/bizParamsStore'
import {DictCodes} from '@/core/enums'
import type {CommonChooseStore} from './commonChooseStore'

export type Query = Record<string, unknown>

/** Where one kind of record comes from. */
export type Chooser = {
  /** The request, out of the API tables that the store holds. */
  list: (apis: CommonChooseStore) => ApiMethod
  /** Sent, unless the caller's query says otherwise. */
  defaults?: Query
  /** Sent, whatever the caller's query says. */
  fixed?: Query
  /** The operation knows no other fields: the caller's query is not sent. */
  isAlone?: boolean
  /** The entries of one code table; they are asked for in a way of their own. */
  codeTable?: DictCodes
  /** Where in a row its id and name stand, when not under these names. */
  idKey?: string
  nameKey?: string
  /** Where the answer has its rows, when not under `rows`. */
  rowKey?: string
  hasSearch?: boolean
  /** It is shown, but its user can neither choose it nor take it out. */
  isFixed?: (row: {[field: string]: unknown}) => boolean
  /** Said where there is none yet and the chooser can't add one: whoever sets up a factory learns where they come from. */
  nothing?: MaterialTitle
}

/** For a chooser of warehouses from which something is taken: who was disabled is emptied first. */
export const orHolding: Query = {flag: undefined, orHolding: 1}

const page = {pageSize: 20}
const enabled = {flag: 1, ...page}
const captioned = {wrapper: 'true', ...page}
const codeFields = {idKey: 'codeValue', nameKey: 'codeName'}

/** `entry` is where they are entered, on one of the app's tabs. */
const none = (noun: string, entry = noun, tab = '工作台') => `还没有可选的${noun}，请先到“${tab}”的“${entry}”中添加`

const provider: Chooser = {
  list: api => api.dwxxApi.fetchProviderList,
  defaults: enabled,
  hasSearch: true,
  nothing: none('供应商'),
}
const people = {flagGte: 1, wrapper: 'true', ...enabled}
const staff: Chooser = {
  list: api => api.staffApi.fetchStaffList,
  defaults: people,
  hasSearch: true,
  nothing: none('员工', '员工设置', '我的'),
}
const inv: Chooser = {
  list: api => api.staffApi.fetchInventoryList,
  defaults: enabled,
  nothing: none('仓库', '仓库设置', '我的'),
}

/** Who has others of them already learns by `kind` what is lacking. */
const providerOf = (typeId: string, kind: string): Chooser => ({
  ...provider,
  defaults: {typeId, ...enabled},
  nothing: none(kind, '供应商'),
})
const invOf = (typeId: string, kind: string): Chooser => ({
  ...inv,
  fixed: {typeId},
  hasSearch: true,
  nothing: none(kind, '仓库设置', '我的'),
})
/** With the name under which the workbench has it; the few that have none need no search either. */
const codeTable = (typeId: DictCodes, name?: MaterialTitle): Chooser => ({
  list: api => api.dictApi.fetchDictList,
  codeTable: typeId,
  hasSearch: !!name,
  nothing: typeof name === 'function' ? main => none(name(main)) : name && none(name),
})

const table = {
  provider,
  fabricprovider: providerOf('1', '面料供应商'),
  accessoriesprovider: providerOf('2', '辅料供应商'),
  ProductProvider: providerOf('3', '成衣供应商'),
  client: {list: api => api.clientApi.fetchClientList, defaults: people, hasSearch: true, nothing: none('客户')},
  staff,
  worker: {
    ...staff,
    defaults: {...people, staffType: '2'},
    hasSearch: false,
    nothing: none('工人', '工人设置', '我的'),
  },
  colorCard: {
    list: api => api.dictApi.fetchColorCardList,
    defaults: {wrapper: 'true', ...enabled},
    nameKey: 'codeName',
    hasSearch: true,
    nothing: none('色卡', '面料色卡'),
  },
  department: {
    list: api => api.staffApi.fetchDepartmentList,
    defaults: {wrapper: 'true', ...enabled},
    hasSearch: true,
    nothing: none('部门', '部门设置', '我的'),
  },
  role: {
    list: api => api.staffApi.fetchRoleList,
    // Nobody gives others what he may not do himself.
    isFixed: ({editable}) => editable === 0,
    defaults: enabled,
    hasSearch: true,
    nothing: none('岗位', '岗位设置', '我的'),
  },

  invType: {
    list: api => api.baseDataApi.fetchDirectCodes,
    defaults: {domain: 'domainInventoryType'},
    isAlone: true,
    idKey: 'code',
    nameKey: 'value',
    rowKey: 'options',
  },
  inv,
  fabricInv: invOf('1', '面料仓'),
  accessoriesInv: invOf('2', '辅料仓'),
  ProductInv: invOf('4', '成品仓'),

  process: {
    list: api => api.processApi.processList,
    defaults: enabled,
    hasSearch: true,
    nothing: '还没有工序，请先到工作台的“工序管理”中选择',
  },
  /** Of one style: its `id`. */
  productProcess: {
    list: api => api.productApi.productDetail,
    defaults: {wrapper: 'true'},
    idKey: 'processId',
    nameKey: 'qzCaption.processId',
    rowKey: 'processes',
  },
  specialprocess: {
    list: api => api.dictApi.workmanshipList,
    defaults: {wrapper: 'true', typeId: DictCodes.SpecialProcess, ...enabled},
    isAlone: true,
    ...codeFields,
  },
  processVuzavad: {
    list: api => api.dwxxApi.fetchProcessingVuzavadList,
    defaults: enabled,
    hasSearch: true,
    nothing: none('加工厂'),
  },
  /** The factories that do one process: `processId`. */
  processVuzavadRelevance: {
    list: api => api.dwxxApi.vuzavadProcessList,
    fixed: captioned,
    idKey: 'vuzavadId',
    nameKey: 'qzCaption.vuzavadId',
    nothing: '还没有能做这道工序的加工厂，请先到“工作台”的“加工厂”中设置',
  },
  /** Who ordered one style: `productId`, `orderTimeGte`, `orderTimeLte`. */
  clientByOrderSpu: {list: api => api.orderApi.clientByOrderSpu, fixed: captioned},
  processByStaff: {list: api => api.staffApi.processByStaff, fixed: {wrapper: 'true', pageSize: 0}},
  staffByProcess: {
    list: api => api.staffApi.staffByProcess,
    // Who has left gets no work.
    fixed: {flag: 1, ...captioned},
    hasSearch: true,
    nothing: '还没有能做这道工序的工人，请先到“我的”的“工人设置”中设置',
  },
  HFNShop: {list: api => api.userApi.hfnShopList, defaults: page, isAlone: true},

  year: {
    list: api => api.dictApi.fetchSysDictList,
    defaults: {wrapper: 'true', typeIds: DictCodes.Year, ...enabled},
    isAlone: true,
    rowKey: DictCodes.Year,
    ...codeFields,
  },
  season: codeTable(DictCodes.Season),
  unit: codeTable(DictCodes.ProductUnit, '成衣单位'),
  executiveStandards: codeTable(DictCodes.ExecutiveStandards, '执行标准'),
  securityCategory: codeTable(DictCodes.SecurityCategory, '安全类别'),
  ingredient: codeTable(DictCodes.Ingredient),
  needleTypes: {...codeTable(DictCodes.PinType, '针型'), nothing: none('针型', '针型管理')},
  fabricClass: codeTable(DictCodes.FabricClass, main => `${main}类别`),
  fabricUnit: codeTable(DictCodes.FabricUnit, main => `${main}单位`),
  accessoriesClass: codeTable(DictCodes.AccessoriesClass, '辅料类别'),
  accessoriesUnit: codeTable(DictCodes.AccessoriesUnit, '辅料单位'),
  accessoriesSpec: codeTable(DictCodes.AccessoriesSpec, '辅料规格'),
  accessoriesColor: codeTable(DictCodes.AccessoriesColor, '辅料颜色'),
  invInOutReason: codeTable(DictCodes.InvInOutReason),
} satisfies Record<string, Chooser>

/** The kinds of master data that a form or a filter can ask for. */
export type BaseDataSelectType = keyof typeof table

export const choosers: Readonly<Record<BaseDataSelectType, Chooser>> = table

/** A record that was just added, as the list would have given it: entries of code tables go by their `codeValue`. */
export const asChosen = (type: BaseDataSelectType, added: any) =>
  choosers[type].codeTable || choosers[type].idKey === codeFields.idKey ? {...added, id: added.codeValue} : added

/** The supplier kind behind a chooser of suppliers; the plain one has none. */
export const provderTypeId = (type: string): string | undefined =>
  ({fabricprovider: '1', accessoriesprovider: '2', ProductProvider: '3'})[type]
