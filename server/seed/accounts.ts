/*
 * Enters four money accounts with their sums, 61 days back: a day before the oldest run in
 * history.ts, which begins 60 days ago.
 */
import {inThePast} from '../time'
import type {Example} from './example'

export function accounts({save}: Example) {
  // Before the first order of the example.
  for (const account of [
    {typeId: 3, name: '基本户', bankName: '农业银行盛泽支行', acctNo: '6228480402564890018', money: 386500},
    {typeId: 1, name: '微信收款', acctNo: 'nankou-zhiyi', money: 12860.5},
    {typeId: 2, name: '支付宝', acctNo: 'caiwu@nankou.example', money: 8420},
    {typeId: 0, name: '备用金', acctNo: '保险柜', money: 5000},
  ])
    inThePast(61, () => save('qz-fact-erp-fin-account-save', account))
}
