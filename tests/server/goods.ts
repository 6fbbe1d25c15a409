import fc from 'fast-check'
import type {Row} from '../../server/store/db'
import type {Amount, Kind, World} from './bills'
import type {Bill} from './model'

const kind = <C>(kind: Kind<C>): Kind => kind
const unit = 10_000

const num = fc.integer({min: 1, max: 40})
const cloth = {fabric: fc.nat(1), color: fc.nat(1), warehouse: fc.nat(1)}
const clothOf = ({fabric, color}: any, {fabrics, colors}: World) => [fabrics[fabric] ?? 0, colors[color] ?? 0, 0]

/** Of cloth that was issued, mostly. */
const ofIssued = (content: any, bills: Bill[]) => {
  const issues = bills.filter(({kind, isVoid}) => kind === 'fabricIssue' && !isVoid)
  const {plan, ...issued} = issues[content.chosen % issues.length]?.content ?? {}
  if (!plan) return content
  const plans = bills.filter(({kind}) => kind === 'producePlan')
  return {
    ...content,
    ...issued,
    plan: plans.findIndex(({id}) => id === plan.id),
    num: Math.min(content.num, issued.num),
  }
}

const issue = (type: fc.Arbitrary<number>, operation: string, isReturn = false) =>
  kind({
    content: fc.record({...cloth, plan: fc.nat(), factory: fc.nat(1), type, num, chosen: fc.nat(30)}),
    near: isReturn ? ofIssued : undefined,
    on: {plan: 'producePlan'},
    table: 'materialIssue',
    save: `fabric-taken-bill-${operation}`,
    isEditable: true,
    keeps: ['type'],
    remove: 'fabric-taken-bill-deleteBill',
    request: (content, world, head) => {
      const [fabricId, colorId] = clothOf(content, world)
      const {plan, type, warehouse, factory, num} = content
      const invInoutType = String(isReturn ? 2 : type)
      const mainBean = {
        producePlanId: plan.id,
        srcType: '1',
        invInoutType,
        invId: world.warehouses[warehouse],
        providerId: world.processors[factory],
        ...head,
      }
      return {mainBean, details: [{fabricId, colorId, num: String(num), invInoutType}]}
    },
    books: (content, world) => {
      const {plan, type, warehouse, factory, num} = content
      const [sku, amount] = [clothOf(content, world), (isReturn ? -num : num) * unit]
      const step = isReturn ? 'returned' : ['issued', 'toppedUp'][type]
      return [
        [['stock', ...sku, world.warehouses[warehouse] ?? 0, 1], -amount],
        [['stock', ...sku, world.processors[factory] ?? 0, 1], amount],
        [['progress', step ?? '', plan.id, ...sku, world.processors[factory] ?? 0, 0], num * unit],
      ]
    },
  })

type Name = 'fabricIssue' | 'fabricReturn' | 'trimIssue'

/** Goods that go from one place to another, out and in without a supplier or client. */
export const goodsKinds: Record<Name, Kind> = {
  fabricIssue: issue(fc.nat(1), 'saveFull'),
  fabricReturn: issue(fc.constant(2), 'refund-saveFull', true),

  /** For no plan and nobody in particular. */
  trimIssue: kind({
    content: fc.record({nums: fc.tuple(fc.nat(9), num)}),
    table: 'materialIssue',
    save: 'accessories-taken-bill-saveFull',
    isEditable: true,
    remove: 'accessories-taken-bill-deleteBill',
    request: ({nums}, {trims, trimWarehouse}, head) => ({
      mainBean: {invId: trimWarehouse, ...head},
      details: trims.map((trim, i) => ({...trim, num: nums[i]})),
    }),
    books: ({nums}, {trims, trimWarehouse}) =>
      trims.map(
        ({accessoriesId, spec1Id, spec2Id}: Row, i): Amount => [
          ['stock', accessoriesId, spec1Id, spec2Id, trimWarehouse, 1],
          -nums[i] * unit,
        ],
      ),
  }),
}
