/*
 * Seeds stock movements of several kinds: ready-made garments bought in, transfers between
 * warehouses and to a shop, a stock count, and goods going in or out for a stated reason. A second
 * export, exampleAwaited, enters garments expected from outside and a first receipt against them.
 * Both build their lines with garment, which the sales seed uses too. Most records go through the
 * program's own calls with save or ask; two are put straight into the books. Styles, materials,
 * warehouses and staff must be seeded earlier.
 */
import {DictCodes} from '@/core/enums'
import type {Row} from '../store/db'
import {now, today} from '../time'
import type {Example} from './example'

/**
 * Values for matType. They number the kind of material on a bill and have to agree with the kind
 * of matId in its lines.
 */
const [fabric, accessories, garments] = [1, 2, 3]
/**
 * Values for inOutType; note that out is the higher number.
 */
const [out, into] = [2, 1]

/** What happens in warehouses beside buying, making and selling. */
export function exampleStock(example: Example) {
  const {ask, save, id, entry, books} = example
  const warehouse = (name: string) => id('inventory', name)
  const keeper = id('staff', '周建军')
  // Names the fabric matId and its colour spec1Id, as the stock bills here expect, where purchase
  // lines say fabricId and colorId. Quantities come in through more.
  const cloth = (matId: string, color: string, more: Row) => ({
    matId: id('fabric', matId),
    spec1Id: id('dict', color),
    ...more,
  })

  const bought = [
    garment(example, 'CS7302', '酒红', [0, 12, 18, 18, 12, 6]),
    garment(example, 'CS7302', '军绿', [0, 10, 15, 15, 10, 5]),
  ]
  save('qz-fact-erp-mat-product-pur-bill-saveFull', {
    mainBean: {
      providerId: id('provider', '广州沙河衣尚制衣'),
      invId: warehouse('成品仓'),
      recorderId: keeper,
      purTime: today(-8),
      remark: '急单外采',
    },
    details: bought.flat().map(line => ({...line, price: 62})),
  })

  save('qz-fact-erp-inv-move-out-saveFull', {
    mainBean: {
      matType: fabric,
      moveType: 1,
      fromInvId: warehouse('纱线仓'),
      targetInvId: warehouse('面料仓'),
      recordId: keeper,
      billTime: now(-5),
      remark: '二楼漏水，暂放一楼',
    },
    details: [cloth('26支美丽诺羊毛纱', 'W31炭灰', {num: 6.2})],
  })
  // To a shop of former days: the example isn't linked to any, so that one can try it.
  books.save('invMove', {
    mainBean: {
      matType: garments,
      moveType: 2,
      fromInvId: warehouse('成品仓'),
      remoteInvId: 'S1',
      remoteInvName: '四季青门店',
      recordId: keeper,
      billTime: now(-2),
    },
    details: garment(example, 'WJ7701', '米杏', [20]).map(({productId: matId, ...line}) => ({matId, ...line})),
  })

  const buttons = id('accessories', '树脂四眼扣')
  // The figures are stock levels as counted, not differences: 8965 stands beside 9000 bought of
  // 12mm, and 1206 beside 1200 of 18mm.
  const button = (spec: string, color: string, expectInvNum: number) => ({
    matId: buttons,
    spec1Id: entry(DictCodes.AccessoriesSpec, spec),
    spec2Id: entry(DictCodes.AccessoriesColor, color),
    expectInvNum,
  })
  save('qz-fact-erp-inv-adjust-saveFull', {
    mainBean: {matType: accessories, invId: warehouse('辅料仓'), billTime: now(-3)},
    details: [button('12mm', '本白', 8965), button('18mm', '配色', 1206)],
  })

  // Saves the reason as a dictionary entry and gives back its id. It runs once for each row of
  // inOuts, so a reason used in two rows would be saved twice.
  const reason = (codeName: string) =>
    ask('qz-fact-erp-dict-save', {jsonParam: {typeId: DictCodes.InvInOutReason, codeName}}).id
  const inOuts: [inOutType: number, reason: string, line: Row][] = [
    [out, '打样领用', cloth('32支精梳棉罗纹', '142#军绿', {num: 3.5})],
    [into, '客供面料', cloth('32支精梳棉毛圈布', '126#花灰', {num: 24})],
  ]
  for (const [inOutType, inOutReason, line] of inOuts)
    save('qz-fact-erp-inv-in-out-adjust-saveFull', {
      mainBean: {
        matType: fabric,
        inOutType,
        inOutReason: reason(inOutReason),
        invId: warehouse('面料仓'),
        billTime: now(-4),
      },
      details: [line],
    })
}

/**
 * Ready-made from beginning to end elsewhere, and half of it here: no screen enters what is awaited. Its plan is one that
 * is half cut in the house.
 */
export function exampleAwaited(example: Example) {
  const {ask, save, id, books} = example
  // Takes the first plan found for TZ7601. If there is none, the destructuring throws, so the plan
  // has to be seeded before.
  const [{id: producePlanId}] = ask('qz-fact-erp-produce-plan-findBill', {searchToken: 'TZ7601', flags: '1'}).rows
  const lines = [
    garment(example, 'TZ7601', '姜黄', [15, 30, 30, 20, 15]),
    garment(example, 'TZ7601', '雾霾蓝', [15, 30, 30, 20, 15]),
  ]
  // The bill names its plan, so its lines drop productId and keep colour, size and number.
  const details = lines.flat().map(({productId: _, ...line}) => line)
  const mainBean = {producePlanId, exceptDeliveryDate: today(6), billTime: now(-9)}
  const awaited = books.save('outsourceProduceBill', {mainBean, details})
  // relBillId and relBillVer tie this receipt to the bill just saved, which must therefore come
  // first. Its three numbers fill the first three sizes of 姜黄.
  save('qz-fact-erp-mat-product-pur-bill-saveFull', {
    mainBean: {relBillId: awaited.id, relBillVer: awaited.ver, srcType: '2', warehousingId: id('staff', '周建军')},
    details: garment(example, 'TZ7601', '姜黄', [15, 30, 20]),
  })
}

/** Lines of one style and colour: so many of each of its sizes. */
export function garment({ask, id, entry}: Example, style: string, color: string, nums: number[]): Row[] {
  // Reads the saved style for its id and sizes, so the style must exist before any line of it is
  // made.
  const {product} = ask('qz-fact-erp-mat-product-getFull', {id: id('style', style)})
  const sizes: string[] = product.spec2Ids.split(',')
  const line = {productId: product.id, spec1Id: entry(DictCodes.Color, color)}
  // Numbers belong to sizes by position, and a 0 holds the place of a size without making a line:
  // [0, 12, 18] starts at sizes[1]. There must be no more numbers than the style has sizes, or
  // spec2Id is undefined.
  return nums.flatMap((num, i) => (num ? {...line, spec2Id: sizes[i], num} : []))
}
