import type {GroupColumn} from '@/component/lists/group-by-view'
import {cellKey} from '@/core/cell'
import type {ImageUrlItem} from '@/core/doc/docSvc'
import {grouped} from '@/core/grouped'
import {numberUtil} from '@/core/numberUtil'
import {store} from '@/core/store'
import {sum} from '@/core/sum'
import {plainNumber} from '@/core/typedNumber'

/**
 * What is still open of a colour and size in an order; `num` is what is delivered now. What the client sends back
 * (`isBack`) stands below 0 in the order, and is shown and typed like the rest.
 */
export type OpenLine = {
  id: number
  orderVer: number
  spec1Id: number
  spec2Id: number
  price: number
  sendNum: number
  restNum: number
  invNum: number
  num: string | number
  isBack: boolean
  qzCaption: {spec1Id: string; spec2Id: string}
}

type AnsweredLine = Omit<OpenLine, 'isBack'>

export type OpenOrder<Line = OpenLine> = {salesOrderId: number; orderNo: string; details: Line[]}

/** What comes back is in no warehouse before somebody has counted it: nothing is proposed. */
const proposed = ({isBack, restNum}: OpenLine) => (isBack ? '' : restNum)

const counted = (line: AnsweredLine): OpenLine => ({
  ...line,
  isBack: line.restNum < 0,
  sendNum: Math.abs(line.sendNum),
  restNum: Math.abs(line.restNum),
})

const cellOf = ({spec1Id, spec2Id}: OpenLine) => cellKey(spec1Id, spec2Id)

/** A style of which a client still gets something. */
@store
export class DeliveredStyle {
  productId = 0
  code = ''
  name = ''
  pictures: ImageUrlItem[] = []
  /** Nothing before it was looked at: none of it is delivered then. */
  orders?: OpenOrder[] = undefined

  take(fields: Partial<Pick<DeliveredStyle, 'productId' | 'code' | 'name' | 'pictures'>>) {
    Object.assign(this, fields)
  }
  private get lines() {
    return (this.orders ?? []).flatMap(({details}) => details)
  }
  /** All that is open is delivered, unless something else was entered before. Of what others have delivered the rest is. */
  setOrders(orders: OpenOrder<AnsweredLine>[]) {
    const before = new Map(this.lines.map(line => [line.id, line]))
    const numOf = (line: OpenLine) => {
      const {restNum} = line
      const {num = proposed(line), restNum: rest = restNum} = before.get(line.id) ?? {}
      return Number(num) > restNum && Number(num) <= rest ? restNum : num
    }
    this.orders = orders.map(order => ({
      ...order,
      details: order.details.map(counted).map(line => ({...line, num: numOf(line)})),
    }))
  }
  /** What the user sees of what can be delivered. */
  get open() {
    return this.lines.map(({id, sendNum, restNum, invNum}) => [id, sendNum, restNum, invNum])
  }
  /** Where it is not just all that is open. */
  get entered() {
    return this.lines.filter(line => Number(line.num) !== Number(proposed(line))).map(({id, num}) => [id, num])
  }
  private get leaving() {
    return this.lines.filter(({isBack}) => !isBack)
  }
  private get coming() {
    return this.lines.filter(({isBack}) => isBack)
  }
  get total() {
    return sum(this.leaving.map(({num}) => num))
  }
  get restNum() {
    return sum(this.leaving.map(({restNum}) => restNum))
  }
  /** What comes back now, and what still can. */
  get backTotal() {
    return sum(this.coming.map(({num}) => num))
  }
  get backNum() {
    return sum(this.coming.map(({restNum}) => restNum))
  }
  /** More of these cells is entered, over all orders, than there is. */
  get shortCells() {
    const cells = grouped(this.leaving, cellOf)
    return new Set(
      [...cells].filter(([, lines]) => sum(lines.map(({num}) => num)) > (lines[0]?.invNum ?? 0)).map(([cell]) => cell),
    )
  }
  isShort(line: OpenLine) {
    return !line.isBack && this.shortCells.has(cellOf(line))
  }
  /** Each line falls to what there is: the oldest order comes first. */
  fallToStock() {
    for (const lines of grouped(this.leaving, cellOf).values()) {
      let left = Math.max(lines[0]?.invNum ?? 0, 0)
      for (const line of lines) {
        if (Number(line.num) > left) line.num = left || ''
        left -= Number(line.num) || 0
      }
    }
  }
  fill(order: OpenOrder, num: string) {
    for (const line of order.details) line.num = num
  }
  /** All of it has come back. */
  takeBack(order: OpenOrder) {
    for (const line of order.details) line.num = line.restNum
  }
  clear() {
    for (const line of this.lines) line.num = ''
  }

  toLines() {
    return (this.orders ?? []).flatMap(({salesOrderId, details}) =>
      details.flatMap(line => {
        const {id, orderVer, spec1Id, spec2Id, price, qzCaption, isBack} = line
        const num = plainNumber(String(line.num || 0))
        if (num === undefined || !numberUtil.isNumber(num) || !Number.isInteger(Number(num)) || Number(num) < 0)
          throw new Error(`${this.code || this.name} ${qzCaption.spec1Id} ${qzCaption.spec2Id}：请输入正确的数量`)
        if (!Number(num)) return []
        return {
          salesOrderId,
          salesOrderDetId: id,
          salesOrderVer: orderVer,
          productId: this.productId,
          spec1Id,
          spec2Id,
          num: isBack ? -Number(num) : num,
          price,
        }
      }),
    )
  }
}

const columnsOf = (isBack: boolean): GroupColumn<OpenLine>[] => [
  {key: 'qzCaption.spec1Id', title: '颜色', width: 60},
  {key: 'qzCaption.spec2Id', title: '尺码', width: 48},
  {key: 'invNum', title: '库存', width: 50},
  {key: 'sendNum', title: isBack ? '已退' : '已发', width: 48},
  {key: 'restNum', title: isBack ? '待退' : '未发', width: 48},
  {key: 'num', title: '数量', width: 78, type: 'custome', keyboardType: 'numeric', batchEdit: true},
]

export const [columns, returnColumns] = [columnsOf(false), columnsOf(true)]
