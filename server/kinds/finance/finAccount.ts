import {permissionMap} from '@/core/permissionMap'
import type {Books} from '../../store/books'
import {sql} from '../../store/db'
import {code, money, text} from '../../store/fields'
import {record} from '../../store/kind'
import {Refusal} from '../../store/refusal'

export const accountTypes = {0: '现金', 1: '微信', 2: '支付宝', 3: '银行卡'}

export const finAccount = record({
  title: '结算账户',
  fields: {
    typeId: code(accountTypes, {need: '账户类型'}),
    name: text({need: '账户名称', search: true, order: true}),
    bankName: text(),
    acctNo: text({need: '账号', search: true}),
    /** What was in it when it was entered. */
    money: money({title: '初始金额', signed: true, seenBy: permissionMap.workbench.fin.balanceAccount}),
  },
  flags: {1: '启用', [-1]: '停用'},
  // The form sends back the balance that it shows.
  ignores: ['balMoney'],
  unique: ['name'],
})

/** Whether a payment or receipt has gone through it. */
export const hasMoved = ({db}: Books, id: number): boolean =>
  !!db.get(sql`select 1 from money_move where owner = ${id} and billId <> ${id} group by billId having sum(cents) <> 0`)

finAccount.rules = {
  work(account, _lines, books, old) {
    account.money ??= 0
    if (old && account.money !== (old.money ?? 0) && hasMoved(books, account.id))
      throw new Refusal('账户已有收付款，初始金额不能再修改')
  },
  post: account => ({money: [{account: 'cash', owner: account.id, cents: account.money ?? 0}]}),
}
