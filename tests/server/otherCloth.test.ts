/*
 * Follows how much of each material a plan needs when its style changes materials while garments
 * are being made. What was made by then keeps the old material, the rest needs the new one, and
 * another usage of the same material corrects both. changing() sets up a plan and hands out short
 * steps (takes, stock, issue, cutBoth, work); figures() then puts the plan's needs and the use
 * reckoned by materialUse into one line of text to compare. The steps act on one shared plan, so
 * their order within a test is what is tested.
 */
import {expect, test} from 'vitest'
import {DictCodes} from '@/core/enums'
import {planSheet} from '../../server/docs/planSheet'
import {materialUse} from '../../server/figures/materialUse'
import type {Material} from '../../server/fixed/goods'
import type {Row} from '../../server/store/db'
import {today} from '../../server/time'
import {flowPlan} from './flowPlan'

type Usages = Partial<Record<'A' | 'B' | 'C', number>>

/** A plan of 15 coats in one size and 15 in another, and what its style takes of materials A, B and C as time goes by. */
function changing(material: Material, cutting = '裁剪') {
  // 15 stands for each of the two sizes, so a usage of 1 makes a need of 30 in the tests below.
  const plan = flowPlan([cutting, '车缝'], 15)
  const {planId, productId, cell, other, factory, idOf} = plan
  const {ask, books} = factory
  const isFabric = material === 'fabric'
  const [list, letters] = [isFabric ? 'fabrics' : 'accessories', ['A', 'B', 'C'] as const]
  books.change('process', idOf('车缝'), {consumerMatTypeBit: 2})
  // Finds a dictionary entry by its name and adds it only where there is none, so entries that the
  // factory already has are used again.
  const entry = (typeId: string, codeName: string) =>
    books.where('dict', {typeId, codeName})[0]?.id ?? books.save('dict', {mainBean: {typeId, codeName}}).id
  // Fabric is told apart by colour alone, accessories by two specs. goods() and stock() spread
  // this into their lines, so both must go on using the same keys.
  const spec = isFabric
    ? {colorId: entry('13002', '黑')}
    : {spec1Id: entry(DictCodes.AccessoriesSpec, '15mm'), spec2Id: entry(DictCodes.AccessoriesColor, '黑')}
  const unit = {numUnit: entry(DictCodes.FabricUnit, '米')}
  // In the order of the letters: goods(), stock() and figures() get from letter to id and back by
  // position.
  const ids = letters.map(name =>
    isFabric
      ? books.save('fabric', {mainBean: {name, typeId: 1, ...unit}, details: [spec]}).id
      : books.save('accessories', {mainBean: {name, spec1Ids: spec.spec1Id, spec2Ids: spec.spec2Id}}).id,
  )
  const invId = books.save('inventory', {mainBean: {name: '料仓', typeId: isFabric ? 1 : 2}}).id
  // Whoever gets material when a test names nobody; tests about outside factories pass
  // factories[0] instead.
  const house = books.save('processingFactory', {mainBean: {name: '车间', typeId: 2}}).id
  const goods = (letter: string) => ({[`${material}Id`]: ids[letters.indexOf(letter as 'A')], ...spec})
  // Read once and sent back with each save of the style in takes(), which changes the materials
  // and whatever the test adds.
  const {code, name, spec1Ids, spec2Ids} = books.find('style', productId)
  // First the kind of bill, then its contents: '' makes an issue and 'refund-' a return, which
  // differ in operation and in invInoutType.
  const taking =
    (bill: string) =>
    (letter: string, num: number, providerId = house) => {
      const mainBean = {producePlanId: planId, invId, providerId, srcType: 1, invInoutType: bill ? 2 : 0}
      return ask(`${material}-taken-bill-${bill}saveFull`, {
        jsonParam: {mainBean, details: [{...goods(letter), num}]},
      })
    }
  const changed = () => ask(`produce-plan-${material}Changed`, {producePlanId: planId}).val
  // Two decimals, so that sums of shares such as 0.6 × 7.5 compare cleanly in spite of floating
  // point.
  const shown = (num: number) => Math.round(num * 100) / 100
  return {
    ...plan,
    changed,
    /** What one garment takes from now on, the same for all sizes or for each. */
    takes(usages: Usages, more: Row = {}, sizes?: number[]) {
      // Without sizes there is one line with productSpec2Id undefined, which holds for all sizes.
      // With two sizes each material gets two lines.
      const lines = Object.entries(usages).flatMap(([letter, dosage]) =>
        (sizes ?? [undefined]).map(productSpec2Id => ({
          ...{...goods(letter), dosage, productSpec1Id: cell.spec1Id, productSpec2Id},
        })),
      )
      // What a test adds under product is merged into the style itself; the rest, such as the
      // weights by size, goes beside it.
      const {product, ...mapping} = more
      ask('mat-product-saveFull', {
        jsonParam: {product: {id: productId, code, name, spec1Ids, spec2Ids, ...product}, ...mapping, [list]: lines},
      })
      // Saving the style leaves the plan as it was and merely marks it as changed; the refresh
      // brings the new materials in. A takes() that changed nothing for the plan would fail here.
      expect(changed()).toBe(1)
      ask(`produce-plan-refresh${isFabric ? 'Fabric' : 'Accessories'}Data`, {producePlanId: planId})
      expect(changed()).toBe(0)
    },
    stock: (letter: string, num: number) =>
      ask('inv-in-out-adjust-saveFull', {
        jsonParam: {
          mainBean: {matType: isFabric ? 1 : 2, inOutType: 1, invId},
          details: [{matId: ids[letters.indexOf(letter as 'A')], ...spec, spec1Id: spec.colorId ?? spec.spec1Id, num}],
        },
      }),
    issue: taking(''),
    bringBack: taking('refund-'),
    // Adds to the first size only, the one in cell.
    order: (num: number) =>
      ask('produce-plan-record-replenishPlan', {jsonParam: {mainBean: {planId}, details: [{...cell, num}]}}),
    /** Answers the bundle of each size. */
    cutBoth: (M: number, L: number) => [M ? plan.cut([M])[0] : 0, L ? plan.cut([L], other)[0] : 0],
    // The bundle has to be taken by somebody before it can be handed in. It defaults to 0 because
    // what cutBoth answers may be undefined.
    work(bundle = 0, name: string, num: number) {
      plan.take(bundle, name)
      plan.handIn(bundle, num)
    },
    /** For which garments the plan's sheet says how much of which material one takes. */
    onPaper: () =>
      planSheet(books, planId).tables[1]?.rows.map(([name, , garments, dosage]) => `${name} ${garments} ${dosage}`),
    // Adds up the rows of all materials, so it can be held against the sum of the used figures.
    usedToday(): number {
      const days = {billTimeGte: today(), billTimeLte: `${today()} 23:59:59`, pageNo: 1, pageSize: 0}
      const {rows} = ask('trade-report-vuzavadTakenRefundForFabricSummary', days)
      return rows.reduce((all: number, row: Row) => all + row.dosageNum, 0)
    },
    /** Of each material: needed, still to issue, still to buy; and what was used of it by whoever was given some. */
    figures(): string {
      const rows: Row[] = ask('produce-plan-getFull', {id: planId, partBit: isFabric ? 4 : 8})[list]
      // Reckoned apart from the plan's own rows, in ten-thousandths, hence the division by 1e4
      // below.
      const uses = materialUse(books, material, [planId])
      return rows
        .map(row => {
          const at = ids.indexOf(row[`${material}Id`])
          const used = uses.filter(use => use.matId === ids[at]).map(use => shown(use.used / 1e4))
          const nums = [row.stdDosage, row.restNum, row.purchaseLackNum].map(shown).join(' ')
          // 'A 30 0 0, used 20' reads: 30 needed, none to issue, none to buy, 20 used. Without
          // anybody holding the material the used part is left out, and several holders are joined
          // by a plus. The sort below makes the order of rows irrelevant.
          return `${letters[at]} ${nums}${used.length ? `, used ${used.join('+')}` : ''}`
        })
        .sort()
        .join('; ')
    },
  }
}

test('cloth that a style no longer takes is needed for what was cut of it, and the new one for the rest', () => {
  const {takes, stock, issue, bringBack, cutBoth, order, figures, onPaper, usedToday} = changing('fabric')
  // The first cloth was only forgotten.
  takes({A: 1})
  expect(figures()).toBe('A 30 30 30')
  for (const letter of 'ABC') stock(letter, 100)
  issue('A', 30)
  cutBoth(15, 5)
  // 15 + 5 garments are cut at 1 each.
  expect(figures()).toBe('A 30 0 0, used 20')

  takes({B: 2})
  // A keeps the 20 that are cut; the 10 left take 2 of B each. A had 30 issued, and what is too
  // much shows as 0 to issue, not as -10.
  expect(figures()).toBe('A 20 0 0, used 20; B 20 20 0')
  expect(onPaper()).toEqual(['B 各色 2', 'A 已做的 1'])
  bringBack('A', 10)
  issue('B', 20)
  expect(figures()).toBe('A 20 0 0, used 20; B 20 0 0, used 0')
  cutBoth(0, 4)
  expect(figures()).toBe('A 20 0 0, used 20; B 20 0 0, used 8')

  // Another usage is a correction, also of what is cut.
  takes({B: 2.5})
  // B is counted anew for its whole share: 10 × 2.5 = 25 needed, 20 of them issued, and the 4
  // already cut now used 10.
  expect(figures()).toBe('A 20 0 0, used 20; B 25 5 0, used 10')

  takes({C: 1})
  // 24 are cut by now, so B shrinks to its 4 garments, 4 × 2.5 = 10, and C gets the other 6.
  expect(figures()).toBe('A 20 0 0, used 20; B 10 0 0, used 10; C 6 6 0')
  // A comes back for the last three.
  cutBoth(0, 3)
  takes({A: 1})
  // 27 are cut: 20 of A, 4 of B, 3 of C. The last 3 are added to A's old 20, and C stays at what
  // was cut of it.
  expect(figures()).toBe('A 23 3 0, used 20; B 10 0 0, used 10; C 3 3 0')
  issue('A', 3)
  issue('C', 3)
  cutBoth(0, 3)
  // 23 + 10 + 3 = 36, which the report has to reach as well.
  expect(figures()).toBe('A 23 0 0, used 23; B 10 0 0, used 10; C 3 0 0, used 3')
  // The report of these days says the same.
  expect(usedToday()).toBe(36)
  // More is ordered: of what it takes today.
  order(10)
  // The 10 extra fall to A alone, as the style takes A now; B and C are closed at what they made.
  expect(figures()).toBe('A 33 10 0, used 23; B 10 0 0, used 10; C 3 0 0, used 3')
})

test('a cutting record that is taken back was never there: its pieces take the new cloth', () => {
  const {takes, issue, stock, cutBoth, figures, factory} = changing('fabric')
  takes({A: 1})
  stock('A', 30)
  issue('A', 20)
  cutBoth(15, 0)
  cutBoth(0, 5)
  takes({B: 1})
  expect(figures()).toBe('A 20 0 0, used 20; B 10 10 10')
  // The second record, the one of 5 pieces.
  const [, slip] = factory.books.where('cuttingRecord', {})
  factory.ask('produce-cropping-record-deleteRecord', {id: slip?.id})
  // With the 5 gone 15 are cut, so A falls to 15 and B rises to 15.
  expect(figures()).toBe('A 15 0 0, used 15; B 15 15 15')
  // Entered again, with what it was to say, it is of the cloth that it was of.
  cutBoth(0, 4)
  // The 4 count as A again although the style takes B by now: 15 + 4 = 19, which leaves 11 for B.
  expect(figures()).toBe('A 19 0 0, used 19; B 11 11 11')
  cutBoth(0, 6)
  // The next record doesn't join A any more. B's need stays at 11, cut or not, and no use is shown
  // because none of B was issued.
  expect(figures()).toBe('A 19 0 0, used 19; B 11 11 11')
})

test('where more are sewn than were cut, what was cut before stays of the first cloth', () => {
  const {takes, issue, stock, cutBoth, send, back, figures} = changing('fabric')
  takes({A: 1})
  stock('A', 30)
  cutBoth(14, 0)
  // What was cut while nothing was issued has still to get its own.
  issue('A', 10)
  // Use goes by what was cut, 14, even though just 10 were issued; still to issue is 30 - 10 = 20.
  expect(figures()).toBe('A 30 20 0, used 14')
  send('车缝', 15)
  back('车缝', [15])
  // 15 sewn out of 14 cut means that one more was cut somewhere, so the use rises to 15.
  expect(figures()).toBe('A 30 20 0, used 15')
  takes({B: 1})
  back('车缝', [1])
  // One more comes back after the change, yet A stays at 15, with 15 - 10 = 5 still to issue, and
  // B keeps the other 15.
  expect(figures()).toBe('A 15 5 0, used 15; B 15 15 15')
})

test('whoever cut the first cloth has used that, and who cuts the new one only that', () => {
  const {takes, issue, stock, cutBoth, send, back, figures, factories} = changing('fabric')
  takes({A: 1})
  for (const letter of 'AB') stock(letter, 30)
  issue('A', 15, factories[0])
  send('裁剪', 15)
  back('裁剪', [10])
  takes({B: 1})
  // The factory was given 15 but has brought back 10, and 10 is what A is needed for.
  expect(figures()).toBe('A 10 0 0, used 10; B 20 20 0')
  issue('B', 20)
  cutBoth(0, 12)
  // The 12 cut in the house count as B, and the factory's 10 stay with A.
  expect(figures()).toBe('A 10 0 0, used 10; B 20 0 0, used 12')
})

test('what a factory has cut of the first cloth is of that, also where it comes back after the second', () => {
  const {takes, issue, stock, send, back, figures, factories} = changing('fabric')
  takes({A: 1})
  for (const letter of 'ABC') stock(letter, 30)
  issue('A', 10, factories[0])
  send('裁剪', 10)
  // Nothing has come back yet.
  takes({B: 1})
  back('裁剪', [4])
  takes({C: 1})
  back('裁剪', [6])
  // Both returns, 4 and 6, count as A, the cloth this factory was given, though the style had
  // moved on to B and then C. Nothing was cut of B, so it has no line at all.
  expect(figures()).toBe('A 10 0 0, used 10; C 20 20 0')
  issue('C', 5, factories[0])
  send('裁剪', 5)
  back('裁剪', [5])
  // The first 10 have used up the factory's A, so these 5 are of C: 20 needed, 5 issued, 15 to go.
  expect(figures()).toBe('A 10 0 0, used 10; C 20 15 0, used 5')
})

test('what a factory was sent to sew, and cuts itself, is cut by then: the new cloth is for what isn’t', () => {
  const {takes, issue, stock, send, back, figures, factories} = changing('fabric')
  takes({A: 1})
  for (const letter of 'AB') stock(letter, 30)
  issue('A', 15, factories[0])
  send('车缝', 15)
  takes({B: 1})
  // Sending the 15 out is enough to settle their cloth, while the use stays at 0 until they come
  // back.
  expect(figures()).toBe('A 15 0 0, used 0; B 15 15 0')
  issue('B', 15)
  back('车缝', [15])
  expect(figures()).toBe('A 15 0 0, used 15; B 15 0 0, used 0')
})

test('yarn that a style no longer takes has its share of what was knitted by then', () => {
  const {takes, issue, stock, cutBoth, work, figures, factory, cell, other} = changing('fabric', '织片')
  factory.books.save('parameter', {mainBean: {code: 'type_of_production_item', val: '3'}})
  const spec2FabricWeightMapping = {[cell.spec2Id]: 200, [other]: 300}
  // The weights are grams for one garment by size, and the usages of a knitted style are shares of
  // that weight.
  const knitted = {product: {productionType: 2}, spec2FabricWeightMapping}
  takes({A: 0.6, B: 0.4}, knitted)
  for (const letter of 'ABC') stock(letter, 30)
  // 15 × 200 g and 15 × 300 g.
  expect(figures()).toBe('A 4.5 4.5 0; B 3 3 0')
  issue('A', 2)
  issue('B', 3)
  // Who knits gets his tickets first: nothing is made of the yarn yet.
  const [M, L] = cutBoth(15, 5)
  // Cut bundles alone use no yarn here; the use starts when the knitting is handed in.
  expect(figures()).toBe('A 4.5 2.5 0, used 0; B 3 0 0, used 0')
  issue('A', 2.5)
  work(M, '织片', 15)
  work(L, '织片', 5)
  // 15 × 200 g + 5 × 300 g = 4.5 kg, of which 0.6 is 2.7 and 0.4 is 1.8.
  expect(figures()).toBe('A 4.5 0 0, used 2.7; B 3 0 0, used 1.8')
  takes({A: 0.6, C: 0.4}, knitted)
  // A's share is the same before and after, so it stays at 0.6 × 7.5 = 4.5. B ends at its 1.8, and
  // C gets 0.4 of the 3 kg not yet knitted.
  expect(figures()).toBe('A 4.5 0 0, used 2.7; B 1.8 0 0, used 1.8; C 1.2 1.2 0')
})

test('a yarn that others join has made the garments of before alone; another share of the same ones is a correction', () => {
  const {takes, issue, stock, cutBoth, work, figures, factory, planId, cell, other} = changing('fabric', '织片')
  factory.books.save('parameter', {mainBean: {code: 'type_of_production_item', val: '3'}})
  const spec2FabricWeightMapping = {[cell.spec2Id]: 200, [other]: 300}
  const knitted = {product: {productionType: 2}, spec2FabricWeightMapping}
  takes({A: 1}, knitted)
  for (const letter of 'ABC') stock(letter, 30)
  issue('A', 7.5)
  work(cutBoth(15, 0)[0], '织片', 15)
  expect(figures()).toBe('A 7.5 0 0, used 3')
  takes({A: 0.5, B: 0.5}, knitted)
  // The 3 kg knitted stay A's alone; the 4.5 kg left are halved, which makes 3 + 2.25 for A.
  expect(figures()).toBe('A 5.25 0 0, used 3; B 2.25 2.25 0')
  expect(planSheet(factory.books, planId).tables[1]?.rows.map(row => row[2])).toEqual(['50%', '50%'])
  takes({A: 0.6, B: 0.4}, knitted)
  // The same two yarns with other shares: 0.6 × 4.5 = 2.7 on top of A's 3, and 1.8 for B. The
  // first 3 kg aren't touched.
  expect(figures()).toBe('A 5.7 0 0, used 3; B 1.8 1.8 0')
  work(cutBoth(0, 5)[1], '织片', 5)
  takes({B: 1}, knitted)
  // The 5 garments, 1.5 kg, were knitted at 0.6 and 0.4: A ends at 3 + 0.9, and B needs 0.6 for
  // them and 3 for the rest.
  expect(figures()).toBe('A 3.9 0 0, used 3.9; B 3.6 3.6 0')
})

test('buttons that a style no longer takes are needed for what was sewn by then, whether it says them by size or not', () => {
  const {takes, issue, stock, cutBoth, work, figures, cell, other} = changing('accessories', '裁剪*')
  takes({A: 5})
  for (const letter of 'ABC') stock(letter, 1000)
  issue('A', 150)
  const [M, L] = cutBoth(15, 15)
  work(M, '车缝', 15)
  // All 30 are cut but only 15 are sewn, and 15 × 5 = 75: buttons follow the sewing.
  expect(figures()).toBe('A 150 0 0, used 75')
  takes({B: 4}, {}, [cell.spec2Id, other])
  // The 15 sewn keep A at 75, and the 15 others need 4 of B each.
  expect(figures()).toBe('A 75 0 0, used 75; B 60 60 0')
  takes({B: 6})
  // One line for all sizes in place of two is still the same material, so B is corrected to 15 × 6
  // = 90 and A isn't touched.
  expect(figures()).toBe('A 75 0 0, used 75; B 90 90 0')
  issue('B', 90)
  work(L, '车缝', 15)
  expect(figures()).toBe('A 75 0 0, used 75; B 90 0 0, used 90')
})

test('accessories that go by what is cut follow when a bill is changed to another size', () => {
  const {takes, stock, issue, send, figures, factory, cell, other} = changing('accessories')
  takes({A: 1}, {}, [cell.spec2Id])
  stock('A', 100)
  issue('A', 5)
  factory.books.change('producePlan', factory.books.where('producePlan', {})[0]?.id ?? 0, {accessoriesTakenStrategy: 2})
  // Who sews them cuts them, too: five more than were ordered.
  const id = send('车缝', 20)
  // The 20 sent out outweigh the 15 ordered in the one size that takes A, and 5 are issued
  // already.
  expect(figures()).toBe('A 20 15 0, used 0')
  // Read after the bill was made, as the save below has to name the version it changes.
  const {ver} = factory.books.find('processOutBill', id)
  factory.books.save(
    'processOutBill',
    {mainBean: {id, ver}, details: [{...cell, spec2Id: other, num: 20}]},
    {keepsAll: true},
  )
  // The other size takes no A, so the need falls back to the 15 ordered, less the 5 issued.
  expect(figures()).toBe('A 15 10 0, used 0')
})
