import {permissionMap} from '@/core/permissionMap'
import type {Operations} from '../../operation'
import {Refusal} from '../../store/refusal'
import {invalidate, save} from '../common'

const {order, production} = permissionMap.workbench
const {wattingForPurin} = order
const {purin} = permissionMap.homePage.produce

const saveStockIn = save('planStockIn', {add: [purin, production.batchPurIn.add]})

export const planStockOperations = {
  'qz-fact-erp-trade-inv-produce-plan-saveFull': {
    ...saveStockIn,
    run(sent, books) {
      if (sent.is('autoMoveToHfn')) throw new Refusal('尚未连接门店，请关闭“入库到禾帆”')
      return saveStockIn.run(sent, books)
    },
  },
  'qz-fact-erp-trade-inv-produce-plan-deleteBill': invalidate('planStockIn', [purin, wattingForPurin.invaild]),
} satisfies Operations
