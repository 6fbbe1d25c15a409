import {reads} from './reads'

/** Code tables, size groups, colour cards, the category tree. */
export const dictOperations = {
  ...reads({
    fetchSysDictList: 'qz-fact-erp-sys-dict-list',
    fetchDictList: 'qz-fact-erp-dict-list',
    fetchDictDetail: 'qz-fact-erp-dict-get',
    fetchClassTree: 'qz-fact-erp-mat-std-class-tree',
    fetchColorCardList: 'qz-fact-erp-dict-findColorCard',
    fetchColorCardDetail: 'qz-fact-erp-dict-getColorCard',
    fetchDictGroupDetail: 'qz-fact-erp-dict-group-getFull',
    fetchDictGroupList: 'qz-fact-erp-dict-group-findList',
    workmanshipList: 'qz-fact-erp-dict-findWorkmanship',
  }),
  updateDict: 'qz-fact-erp-dict-save',
  enableDict: 'qz-fact-erp-dict-enable',
  disableDict: 'qz-fact-erp-dict-disable',
  saveOrEnableDict: 'qz-fact-erp-dict-saveOrEnable',
  saveDictGroup: 'qz-fact-erp-dict-group-saveFull',
  disableDictGroup: 'qz-fact-erp-dict-group-disable',
  enableDictGroup: 'qz-fact-erp-dict-group-enable',
  setShoworderBatch: 'qz-fact-erp-dict-setShowOrderBatch',
} as const
