import type {RepairApi} from '@/core/api'
import {ChooseMatType, RepairType} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'

const {out, in: back} = permissionMap.workbench.inv.repair

/** Defective garments go out to be repaired, and come back into stock: two sorts of bills that look alike. */
export const repairKinds = {
  [RepairType.repair]: {
    name: '返厂',
    rights: out,
    matType: ChooseMatType.repair,
    /** What of a warehouse's stock the bill is about. */
    stock: 'defectNum',
    api: (api: RepairApi) => ({
      list: api.findDefectiveRepairBillList,
      read: api.getDefectiveRepairBill,
      save: api.saveDefectiveRepairBill,
      invalidate: api.deleteDefectiveRepairBill,
    }),
  },
  [RepairType.in]: {
    name: '入库',
    rights: back,
    matType: ChooseMatType.in,
    stock: 'invNum',
    api: (api: RepairApi) => ({
      list: api.findDefectiveReceiveBillList,
      read: api.getDefectiveReceiveBill,
      save: api.saveDefectiveReceiveBill,
      invalidate: api.deleteDefectiveReceiveBill,
    }),
  },
} as const

export const repairTabs = [
  {key: RepairType.repair, title: '次品返厂', right: out},
  {key: RepairType.in, title: '入库', right: back},
]
