/*
 * Enters purchases, moves, counts and other stock bills in a small factory with known stock and
 * checks what is left, what is refused and with which message. Each test starts from its own call
 * of stocked(), which hands out the ids and the helpers: save and buy enter bills, line and shirt
 * build their rows, and invNum reads the stock back. The steps within a test build on each other,
 * so an expected number depends on all bills before it, while a refused bill must leave the stock
 * untouched. Many tests end with checkSums on the database.
 */
import fc from 'fast-check'
import {expect, test} from 'vitest'
import {DictCodes} from '@/core/enums'
import {type Row, sql} from '../../server/store/db'
import {now, today} from '../../server/time'
import {checkSums} from './factory'
import {purchasing} from './purchases'

/** 20 m of the red cloth in a first warehouse and a second one for it; 10 and 6 shirts from a garment supplier. */
function stocked() {
  const factory = purchasing()
  const {ask, books, cloth, red = 0, header} = factory
  // The bill is in kilograms at 4 m each, so 5 makes the 20 m.
  ask('fabric-pur-bill-saveBill', {jsonParam: {mainBean: header, details: [{fabricId: cloth, colorId: red, num: 5}]}})
  const store = (name: string, typeId: number) => books.save('inventory', {mainBean: {name, typeId}}).id
  // Type 1 holds cloth and type 4 garments; the refusal of a move of cloth to the shop rests on
  // this difference.
  const [other, shop] = [store('二仓', 1), store('成品仓', 4)]
  const color = books.save('dict', {mainBean: {typeId: '601', codeName: '红'}}).id
  const [M, L] = ['M', 'L'].map(codeName => books.save('dict', {mainBean: {typeId: '605', codeName}}).id)
  const product = {name: '衬衫', code: 'T1', spec1Ids: String(color), spec2Ids: [M, L].join()}
  const style: number = ask('mat-product-saveFull', {jsonParam: {product}}).id
  const tailor = books.save('provider', {mainBean: {name: '成衣厂', typeId: 3}}).id
  // The first number is for size M and the next for L. The price has three decimals so that the
  // line totals must be rounded: 10 pieces make 333.33, and 6 make 199.998, which becomes 200.00.
  // Through the second argument a caller can replace or blank fields of the head.
  const buy = (nums: number[], more: Row = {}): Row =>
    ask('mat-product-pur-bill-saveFull', {
      jsonParam: {
        mainBean: {providerId: tailor, invId: shop, ...more},
        details: nums.map((num, i) => ({
          productId: style,
          spec1Id: color,
          spec2Id: i ? L : M,
          num: String(num),
          price: '33.333',
        })),
      },
    })
  const shirts = buy([10, 6])

  // Gives one number for each SKU with a row, and an empty list once no row is left. Whatever
  // isn't the style is asked for as fabric.
  const invNum = (invId: number, matIds = cloth): Row =>
    ask(`inv-${matIds === style ? 'matProduct' : 'fabric'}InvSkuRealTime`, {
      invId,
      matIds,
      pageSize: 0,
      wrapper: true,
    }).rows.map((row: Row) => row.invNum)
  const save = (kind: string, mainBean: Row, details: Row[]): Row =>
    ask(`inv-${kind}-saveFull`, {jsonParam: {mainBean: {billTime: now(), ...mainBean}, details}})
  // The quantity may be text, as a form sends it, or a number. Counts pass undefined and give
  // expectInvNum instead.
  const line = (num: unknown, more: Row = {}) => ({matId: cloth, spec1Id: red, spec2Id: '', num, ...more})
  const shirt = (num: unknown, size = M) => ({matId: style, spec1Id: color, spec2Id: size, num})
  return {...factory, red, other, shop, color, M, L, style, tailor, buy, shirts, invNum, save, line, shirt}
}

test('what leaves one warehouse comes into the other, or goes to a shop', () => {
  const {house, ask, books, db, cloths, other, shop, invNum, save, line, shirt, style, color, M} = stocked()
  const move = {
    matType: 1,
    moveType: 1,
    fromInvId: cloths,
    targetInvId: other,
    remoteInvId: other,
    remoteInvName: '二仓',
  }
  // These four refusals must book nothing: the last one finds 20 m and misses 1 of 21, and the
  // move after them still starts from 20.
  expect(() => save('move-out', {...move, targetInvId: cloths}, [line('5')])).toThrow('不能和调拨入库仓库相同')
  expect(() => save('move-out', {...move, targetInvId: shop}, [line('5')])).toThrow('不是面料仓')
  expect(() => save('move-out', move, [line('0')])).toThrow('请输入调拨数量')
  expect(() => save('move-out', move, [line('21')])).toThrow('还差1')
  const {id} = save('move-out', move, [line('5')])
  expect([invNum(cloths), invNum(other)]).toEqual([[15], [5]])
  const full = ask('inv-move-out-getFull', {id, wrapper: true})
  expect(full.mainBean).toMatchObject({totalNum: 5, qzCaption: {fromInvId: '仓1', targetInvId: '二仓'}})
  expect(full.details).toMatchObject([{num: 5, qzCaption: {matCode: 'K', matName: '布', spec1Id: 'r'}}])

  // The target is now a shop, whose id is a text and not the number of a warehouse, and its name
  // is left empty on purpose for the list further down.
  const toShop = {matType: 3, moveType: 2, fromInvId: shop, targetInvId: 'S1', remoteInvId: 'S1', remoteInvName: ''}
  expect(() => save('move-out', toShop, [shirt('4')])).toThrow('没有连接到禾帆')
  // With this the same bill gets past the missing connection and stops at the missing link, which
  // the next row supplies. Only then are the shop's id and the quantity examined.
  house.plays = true
  expect(() => save('move-out', toShop, [shirt('4')])).toThrow('尚未绑定')
  books.save('shopLink', {mainBean: {bizSn: '10002468', bizUnitId: 'A1'}})
  expect(() => save('move-out', {...toShop, remoteInvId: 'S4'}, [shirt('4')])).toThrow('没有这个门店')
  expect(() => save('move-out', toShop, [shirt('1.5')])).toThrow('整数')
  const sent = save('move-out', toShop, [shirt('4')])
  expect(invNum(shop, style)).toEqual([6, 6])
  const [row] = ask('inv-move-out-list', {matType: 3, flag: '1', billTimeGte: today(-29), wrapper: true}).rows
  // The bill was sent with an empty remoteInvName, so the name shown here was not taken from the
  // request.
  expect([row.id, JSON.parse(row.extProps)]).toEqual([sent.id, {remoteInvName: '四季青门店'}])
  const [detail] = ask('inv-move-out-getFull', {id: sent.id, wrapper: true}).details
  expect(detail).toMatchObject({
    matProductId: style,
    spec1Id: color,
    spec2Id: M,
    qzCaption: {spec1Id: '红', spec2Id: 'M'},
  })

  // The token is looked for in the code and in the name of the goods, also as a part of the name,
  // and a space at its end does no harm.
  const found = (searchToken: string) => ask('inv-move-out-list', {searchToken}).rows.map((row: Row) => row.id)
  expect([found('K'), found('衬'), found('布 '), found('没有')]).toEqual([[id], [sent.id], [id], []])

  save('in-out-adjust', {matType: 1, inOutType: 2, srcType: 2, invId: other}, [line('1')])
  // 1 of the 5 m has already left the second warehouse, so taking back the move would need 5 where
  // 4 are.
  expect(() => ask('inv-move-out-delete', {id})).toThrow('“二仓”的 布 r 库存不足，还差1')
  ask('inv-move-out-delete', {id: sent.id})
  expect(invNum(shop, style)).toEqual([10, 6])
  checkSums(db)
})

test('what was counted stays so when an older bill is put right, and a void with a new entry comes to nothing', () => {
  const {answer, sessionId, ask, books, db, header, red, cloths, invNum, save, line, cloth} = stocked()
  /** In metres, four of which are bought as a kilogram. */
  const into = (num: number, more: Row = {}, batch: Row = {}): Row =>
    ask('fabric-pur-bill-saveBill', {
      jsonParam: {mainBean: {...header, ...more}, details: [{fabricId: cloth, colorId: red, num: num / 4, ...batch}]},
    })
  const count = (expectInvNum: number, more: Row = {}) =>
    save('adjust', {matType: 1, invId: cloths}, [line(undefined, {expectInvNum, ...more})])
  // The stock goes from 20 to 220 with this slip, to 320 and 300 by the counts, and to 10 after
  // 290 are taken out.
  const slip = into(200)
  const first = count(320)
  const second = count(300)
  save('in-out-adjust', {matType: 1, inOutType: 2, invId: cloths}, [line(290)])
  // Of the 10 m that are left nobody misses any, though 180 never came.
  const {ver} = into(20, {id: slip.id, ver: slip.ver})
  expect(invNum(cloths)).toEqual([10])
  // What the count takes up came from nobody and went nowhere.
  const {purInSum, takenOutSum} = answer({apiKey: 'qz-fact-report-trade-fabricStaticsSum', sessionId}).data
  // 20 m from the set-up and 20 from the corrected slip were bought. The 290 that the adjustment
  // took out are no use either, so the second figure is 0.
  expect([purInSum, takenOutSum]).toEqual([40, 0])
  const before = ({id}: Row) => ask('inv-adjust-getFull', {id, wrapper: true}).details[0].preInvNum
  // The count keeps what it found, but its starting point follows the edit: 20 and 20 make 40
  // before the first count. The second still starts from 320, since the first has taken up the
  // whole difference.
  expect([first, second].map(before)).toEqual([40, 320])
  // Needs the ver that the previous edit gave back, as each edit hands out a new one.
  into(15, {id: slip.id, ver})
  expect(invNum(cloths)).toEqual([10])
  into(20)
  // Unlike an edit, a void takes out what the bill now says: the 20 just bought made 30, less 15
  // leaves 15. The new entry of 15 then restores 30, so void and new entry cancel out.
  ask('fabric-pur-bill-deleteBill', {id: slip.id})
  expect(invNum(cloths)).toEqual([15])
  into(15)
  expect(invNum(cloths)).toEqual([30])

  books.save('parameter', {mainBean: {code: 'enable_fabric_batch_stock', val: '1'}})
  // Turns each batch into a pair of its number and its stock, relying on the order of the two
  // properties in the answer.
  const batches = () =>
    ask('inv-fabricInvSkuRealTime', {matIds: cloth, invId: cloths}).rows[0].batchInvNum.map((batch: Row) =>
      Object.values(batch),
    )
  const roll = into(9, {}, {batchNo: 'A'})
  count(9, {batchNo: 'A'})
  // It was of another batch all along, and a metre longer.
  into(10, {id: roll.id, ver: roll.ver}, {batchNo: 'B'})
  // What was there before batches were kept stands under '0'. Nothing of A is left, although a
  // count had found 9 in it, and B has the corrected 10.
  expect(batches()).toEqual([
    ['0', 30],
    ['B', 10],
  ])
  checkSums(db)
})

test('in any order of bills a count holds against edits, and a void with a new entry comes to nothing', () => {
  const {ask, db, cloths, cloth, red, header, invNum, save, line} = stocked()
  // No row means that nothing is there, which the comparisons below need as 0.
  const there = () => invNum(cloths)[0] ?? 0
  /** A kilogram is 4 m. */
  const buy = (num: number, more: Row = {}): Row =>
    ask('fabric-pur-bill-saveBill', {
      jsonParam: {mainBean: {...header, ...more}, details: [{fabricId: cloth, colorId: red, num}]},
    })
  // place is any natural number and is reduced to an index by the number of bills at hand. Without
  // bills the index is NaN and the lookup gives undefined, so edits and voids are then skipped.
  const step = fc.record({
    does: fc.constantFrom('buy', 'take', 'count', 'edit', 'void'),
    num: fc.integer({min: 1, max: 40}),
    place: fc.nat(),
  })
  const met = new Set<string>()
  // The factory is not set up anew for each run: stock carries over, while the list of bills and
  // the last count start empty. Edits and voids therefore touch only bills of the same run.
  const play = fc.property(fc.array(step, {minLength: 20, maxLength: 40}), steps => {
    const bills: Row[] = []
    let counted = 0
    for (const {does, num, place} of steps) {
      const before = there()
      const bill = bills[place % bills.length]
      if (does === 'buy') bills.push({...buy(num), num})
      else if (does === 'count')
        counted = save('adjust', {matType: 1, invId: cloths}, [line('', {expectInvNum: num})]).id
      else if (does === 'take' && num <= before)
        save('in-out-adjust', {matType: 1, inOutType: 2, invId: cloths}, [line(num)])
      else if (bill && ((does === 'edit' && bill.id < counted) || (does === 'void' && bill.num * 4 <= before))) {
        // An edit gets here only if the bill has a lower id than the last count, which then has to
        // hold against it. A void gets here only if the stock covers the bill in metres: one of 3
        // kg needs 12 m.
        if (does === 'void') ask('fabric-pur-bill-deleteBill', {id: bill.id})
        const {id, ver} = bill
        // An edit saves the new quantity under the old id and ver, while a void is followed by a
        // fresh bill of the old quantity. Either way the new id and ver go into the entry, so that
        // later steps find the bill that is valid now.
        Object.assign(bill, does === 'edit' ? {...buy(num, {id, ver}), num} : buy(bill.num))
        // The stock must be as before the step in both cases. The kind of step is compared along
        // with it, so that a failure names it.
        expect([does, there()]).toEqual([does, before])
        met.add(does)
      }
    }
    checkSums(db)
  })
  fc.assert(play, {numRuns: 15})
  // Random steps could pass without ever reaching the comparison; this makes sure that both kinds
  // were tried.
  expect([...met].sort()).toEqual(['edit', 'void'])
})

test('who voids or enters for an earlier day what was counted since is asked about it once', () => {
  const {answer, sessionId, ask, cloths, invNum, save, line, cloth, red, header} = stocked()
  // Returns the whole reply, because the question lies in msgId and msg, and in its data the
  // counts concerned.
  const tell = (operation: string, fields: Row) => answer({apiKey: `qz-fact-erp-${operation}`, sessionId, ...fields})
  const {id} = save('in-out-adjust', {matType: 1, inOutType: 1, invId: cloths}, [line(200)])
  const remove = (sure?: unknown) => tell('inv-in-out-adjust-deleteBill', {id, sure})
  const count = save('adjust', {matType: 1, invId: cloths}, [line(undefined, {expectInvNum: 320})])
  const {billNo} = ask('inv-adjust-findBill', {}).rows[0]
  // Number drops the leading zero, so '05' becomes 5, as the message writes it.
  const [, month, day] = today().split('-').map(Number)
  const found = `布 r ${month}月${day}日盘点为320（${billNo}）`

  // Dated two days back and thus before the count. Its 5 kg are 20 m, which would lift the counted
  // 320 to the 340 of the message.
  const bought = {mainBean: {...header, purTime: today(-2)}, details: [{fabricId: cloth, colorId: red, num: 5}]}
  const buy = (more: Row) => tell('fabric-pur-bill-saveBill', {jsonParam: {...bought, ...more}})
  expect(buy({sure: ''})).toMatchObject({
    msgId: 'asks',
    msg: `${found}，保存后库存为340，请核对`,
    data: {ids: [count.id], first: {id: count.id, billNo}},
  })
  // The question alone has saved nothing. Only the repeated request, with the id of the count in
  // sure, goes through.
  expect(invNum(cloths)).toEqual([320])
  expect(buy({sure: String(count.id)}).code).toBe(0)
  // What comes in today came after it.
  expect(buy({sure: '', mainBean: {...header, purTime: today(), partnerBillNo: 'N2'}}).msg).not.toContain('盘点')

  // The 200 m came in before the count, so a void would lower the present stock by them. The stock
  // is read here because the purchases above have changed it.
  expect(remove('').msg).toBe(`${found}，作废后库存为${invNum(cloths)[0] - 200}，请核对`)
  expect(remove(String(count.id)).code).toBe(0)
})

test('a count makes the stock what was found, also below 0, and once for each SKU and batch', () => {
  const {ask, books, db, cloth, cloths, red, shop, style, L, invNum, save, line, shirt} = stocked()
  // The form for a count has one row for each SKU of the style, here the two sizes in the one
  // colour.
  const prepared = ask('inv-adjust-prepareFormData', {matType: 3, matIds: style, wrapper: true}).details
  expect(prepared).toMatchObject([
    {matId: style, matCode: 'T1', qzCaption: {spec1Id: '红', spec2Id: 'M'}},
    {skuId: expect.any(Number), spec2Id: L},
  ])
  const [ofCloth] = ask('inv-adjust-prepareFormData', {matType: 1, matIds: cloth, wrapper: true}).details
  expect(ofCloth).toMatchObject({spec1Id: red, batchNo: '0', qzCaption: {spec1Id: {name: 'r'}}})

  // Sends 0 for the missing size where line sends an empty text. Both must mean the same SKU,
  // otherwise the count would not find the 20 m that are there.
  const count = (expectInvNum: unknown, more: Row = {}) =>
    line(undefined, {expectInvNum, spec2Id: 0, batchNo: '0', ...more})
  const header = {matType: 1, invId: cloths}
  // Refused are an empty quantity, one that is no number, and two rows for the same SKU and batch,
  // since only one of them could hold.
  expect(() => save('adjust', header, [count('')])).toThrow('请输入调整后数量')
  expect(() => save('adjust', header, [count('-')])).toThrow('不是有效的数字')
  expect(() => save('adjust', header, [count('1'), count('2')])).toThrow('布 r重复')
  const {id} = save('adjust', header, [count('12')])
  expect(ask('inv-adjust-getFull', {id, wrapper: true}).details).toMatchObject([{preInvNum: 20, expectInvNum: 12}])
  expect(ask('inv-adjust-findBill', {purTimeGte: today(-29), flag: '1', wrapper: true}).rows).toMatchObject([
    {id, qzCaption: {matType: '面料', invId: '仓1', staffId: '厂长'}},
  ])
  // What came in or went out since somebody looked is not counted away.
  expect(() => save('adjust', header, [count(15, {preInvNum: 16})])).toThrow('库存现在是12')
  // From 12 to -3 is a difference of -15, which is what the bill books. Taking out 1 more then
  // lacks 4.
  const second = save('adjust', header, [count(-3, {preInvNum: 12})])
  expect(invNum(cloths)).toEqual([-3])
  expect(() => save('in-out-adjust', {matType: 1, inOutType: 2, invId: cloths}, [line(1)])).toThrow('还差4')
  save('in-out-adjust', {matType: 1, inOutType: 1, invId: cloths}, [line(2)])
  expect(invNum(cloths)).toEqual([-1])
  // What a count has found is taken back as a difference.
  ask('inv-adjust-deleteBill', {id: second.id})
  // The 2 m that came in later stay: -1 and the 15 given back make 14.
  expect(invNum(cloths)).toEqual([14])
  expect(() => save('adjust', {matType: 3, invId: shop}, [{...shirt(0), expectInvNum: 2.5}])).toThrow('整数')

  books.save('parameter', {mainBean: {code: 'enable_fabric_batch_stock', val: '1'}})
  // The same SKU may stand twice in one count as long as the batches differ. Its 14 m under '0'
  // become 10.
  save('adjust', header, [count(4, {batchNo: 'A'}), count(10)])
  const [{batchInvNum}] = ask('inv-fabricInvSkuRealTime', {matIds: cloth, invId: cloths}).rows
  expect(batchInvNum).toEqual([
    {batchNo: '0', invNum: 10},
    {batchNo: 'A', invNum: 4},
  ])
  // Switching batches off is refused while stock is still kept under one. The stored row is passed
  // along, so this changes the existing parameter.
  expect(() =>
    books.save('parameter', {
      mainBean: {...books.where('parameter', {code: 'enable_fabric_batch_stock'})[0], val: '0'},
    }),
  ).toThrow('分批次')
  checkSums(db)
})

test('what comes back in a colour that its style has lost is shown, moved and counted, and stops no edit', () => {
  const {ask, books, shop, save, shirt, style, color, L} = stocked()
  const blue = books.save('dict', {mainBean: {typeId: '601', codeName: '蓝'}}).id
  // Starts from the style as it is stored now, so that only the list of colours differs from the
  // last save.
  const colored = (...colors: number[]) => {
    const {mainBean} = books.get('style', style)
    return ask('mat-product-saveFull', {jsonParam: {product: {...mainBean, spec1Ids: colors.join()}}})
  }
  colored(color, blue)
  const blues = (num: number): Row => ({...shirt(num), spec1Id: blue})
  // The quantity of the row becomes what was found, and num itself is cleared, as a count doesn't
  // send it.
  const count = (line: Row) =>
    save('adjust', {matType: 3, invId: shop}, [{...line, expectInvNum: line.num, num: undefined}])
  const elsewhere = books.save('inventory', {mainBean: {name: '二号成品仓', typeId: 4}}).id
  const moved = {matType: 3, moveType: 1, fromInvId: shop, targetInvId: elsewhere, remoteInvId: elsewhere}
  count(blues(4))
  // A colour can't leave the style while its stock is 4; once all 4 are taken out, the same save
  // goes through.
  expect(() => colored(color)).toThrow('蓝 M 还有库存')
  const out = save('in-out-adjust', {matType: 3, invId: shop, inOutType: 2, srcType: 2}, [blues(4)])
  colored(color)
  // They weren't gone after all.
  ask('inv-in-out-adjust-deleteBill', {id: out.id})
  // Blue has 4 in stock again, yet this save removes nothing, as the style has already lost it.
  // Only the removal of a colour that the style still has is held up, as with red in the next
  // line.
  colored(color)
  expect(() => colored(blue)).toThrow('红 M 还有库存')

  const [row] = ask('inv-real-time-listSkuByMatProduct', {jsonParam: {pageSize: 0, numType: '0'}}).rows
  // 10 and 6 red ones and 4 blue ones; the lost colour is still named.
  expect(row).toMatchObject({totalNum: 20, spec1Names: '红,蓝', spec2Names: 'M,L'})
  // Both sizes of red, but of blue only the one size that was ever in stock.
  expect(ask('inv-adjust-prepareFormData', {matIds: style, matType: 3}).details).toMatchObject([
    {spec1Id: color},
    {spec1Id: color},
    {spec1Id: blue},
  ])
  save('move-out', moved, [blues(1)])
  count(blues(5))
  // Of what isn't there, nothing is booked.
  expect(() => save('move-out', moved, [{...blues(1), spec2Id: L}])).toThrow('没有')
})

test('goods go out and in for a reason', () => {
  const {ask, db, cloth, cloths, red, header, other, invNum, save, line} = stocked()
  // The new reason is stored by its codeValue, and the lists show its codeName.
  const reason = ask('dict-save', {jsonParam: {typeId: DictCodes.InvInOutReason, codeName: '打样'}})
  const {id} = save(
    'in-out-adjust',
    {matType: 1, inOutType: 2, srcType: 2, inOutReason: reason.codeValue, invId: cloths},
    [line('3', {skuId: 1})],
  )
  expect(invNum(cloths)).toEqual([17])
  const {rows} = ask('inv-in-out-adjust-findBill', {srcType: 2, inOutType: 2, flag: '1', wrapper: true})
  expect(rows).toMatchObject([
    {id, totalNum: 3, qzCaption: {inOutReason: '打样', staffId: '厂长'}, details: [{matId: cloth, matCode: 'K'}]},
  ])
  expect(ask('inv-in-out-adjust-findBill', {inOutType: 1}).total).toBe(0)
  expect(ask('inv-in-out-adjust-getFull', {id})).toMatchObject({
    mainBean: {qzCaption: {invId: '仓1'}},
    details: [{matName: '布', matUnitName: '米', num: 3, qzCaption: {spec1Id: {name: 'r'}}}],
  })
  // Id 0 asks for an empty form; it proposes the warehouse of the bill entered before.
  expect(ask('inv-in-out-adjust-getFull', {id: 0, matType: 1, wrapper: true}).mainBean).toMatchObject({
    invId: cloths,
    qzCaption: {invId: '仓1'},
  })
  // Whoever has entered none yet begins where the others do, not in the oldest warehouse.
  save('in-out-adjust', {matType: 1, inOutType: 1, srcType: 2, invId: other}, [line('1')])
  // Hands all bills to user 0, so that whoever asks has none of his own.
  db.run(sql`update invInOut set createdBy = 0`)
  expect(ask('inv-in-out-adjust-getFull', {id: 0, matType: 1, wrapper: true}).mainBean.invId).toBe(other)

  // What has gone names its bill, also where it went before that came which is taken back last.
  const [first] = ask('fabric-pur-bill-list', {}).rows
  const details = [{fabricId: cloth, colorId: red, num: 5}]
  const second = ask('fabric-pur-bill-saveBill', {jsonParam: {mainBean: header, details}})
  ask('fabric-pur-bill-deleteBill', {id: first.id})
  // 20 less 3, plus 20, less the first 20 leaves 17 where 20 are needed. The 3 went out before
  // this purchase came, and still their bill is the one named.
  expect(() => ask('fabric-pur-bill-deleteBill', {id: second.id})).toThrow(/还差3，请先作废CR/)
})

test('garments are bought, corrected and paid like anything else', () => {
  const {ask, db, buy, shirts, shop, style, tailor, invNum} = stocked()
  expect(() => buy([1], {providerId: undefined})).toThrow('请选择供应商')
  const owed = () => ask('fin-trader-acct-list', {traderId: tailor}).rows[0].tradeMoney
  // 333.33 and 200.00.
  expect([invNum(shop, style), owed()]).toEqual([[10, 6], 533.33])
  const {mainBean, details} = ask('mat-product-pur-bill-getFull', {id: shirts.id, wrapper: true})
  expect(mainBean).toMatchObject({
    srcType: 0,
    purTime: today(),
    totalNum: 16,
    totalSum: 533.33,
    qzCaption: {providerId: '成衣厂'},
  })
  expect(details[0]).toMatchObject({productCode: 'T1', productName: '衬衫', total: 333.33, qzCaption: {spec2Id: 'M'}})
  const {id, ver} = mainBean
  // The rows sent replace the old ones: without the row for L its 6 pieces leave the stock. What
  // is owed becomes 9 times 30, which is 270.
  ask('mat-product-pur-bill-saveFull', {
    jsonParam: {
      mainBean: {id, ver, srcType: 0, providerId: tailor, invId: shop},
      details: [{...details[0], num: '9', price: 30}],
    },
  })
  expect([invNum(shop, style), owed()]).toEqual([[9], 270])
  // The correction has changed the bill and not added a second one.
  expect(
    ask('mat-product-pur-bill-list', {srcType: 0, flag: 1, purTimeGte: today(-29), wrapper: true}).rows,
  ).toHaveLength(1)
  ask('mat-product-pur-bill-deleteBill', {id})
  expect(invNum(shop, style)).toEqual([])
  checkSums(db)
})

test('the stock of a material is the sum of its flow, in each warehouse, whatever was taken back', () => {
  const {ask, cloth, cloths, other, shop, style, save, line, shirt, buy, header, red} = stocked()
  const flow = (goods: string, fields: Row = {}) =>
    ask(`inv-listFor${goods}Spu`, {
      wrapper: true,
      pageNo: 1,
      pageSize: 20,
      matId: goods === 'Fabric' ? cloth : style,
      ...fields,
    })
  const total = ({rows}: Row) => rows.reduce((sum: number, row: Row) => sum + row.num, 0)
  // Entered and made void at once; neither the 3 m nor their return may show up in the flow below.
  const wrong = save('in-out-adjust', {matType: 1, inOutType: 2, invId: cloths}, [line('3')])
  ask('inv-in-out-adjust-deleteBill', {id: wrong.id})
  const moved = save('move-out', {matType: 1, moveType: 1, fromInvId: cloths, targetInvId: other}, [line('5')])
  save('adjust', {matType: 1, invId: other}, [line(undefined, {expectInvNum: 7})])
  // Entered last but dated 40 days back, so its 4 m stand at the end of the flow and outside the
  // range of 29 days.
  ask('fabric-pur-bill-saveBill', {
    jsonParam: {mainBean: {...header, purTime: today(-40)}, details: [{fabricId: cloth, colorId: red, num: 1}]},
  })

  const {rows} = flow('Fabric')
  // The newest comes first. Both sides of the move belong to one bill, and the expected pair is
  // put into the order of its text.
  expect(rows.map((row: Row) => [row.qzCaption.bizType, row.num])).toEqual([
    ['库存调整', 2],
    ...[
      ['调拨出库', -5],
      ['调拨入库', 5],
    ].sort(),
    ['面料采购入库', 20],
    ['面料采购入库', 4],
  ])
  // 20 less 5 plus 4 makes 19 in the first warehouse; 5 and the 2 found by the count make 7 in the
  // other.
  expect([total(flow('Fabric', {invId: cloths})), total(flow('Fabric', {invId: other}))]).toEqual([19, 7])
  // The move has one bill but two kinds of flow: 7200 shows the 5 that came in, and 7100 below the
  // 5 that went out.
  expect(flow('Fabric', {bizType: 7200}).rows).toMatchObject([{billId: moved.id, num: 5}])
  expect(flow('Fabric', {billTimeGte: today(-29), billTimeLte: `${today()} 23:59:59`}).total).toBe(4)
  const lines = ask('inv-fabricInvSkuInoutFlow', {
    matId: cloth,
    billId: moved.id,
    bizType: 7100,
    wrapper: true,
    pageSize: 0,
  })
  expect(lines.rows).toMatchObject([{num: -5, batchNo: '0', qzCaption: {spec1Id: {name: 'r'}}}])

  buy([1, 1])
  // 10 and 6 from the set-up and one more of each size make 18.
  expect([total(flow('MatProduct', {invId: shop})), total(flow('MatProduct', {numType: '10'}))]).toEqual([18, 0])
  const [{billId, bizType}] = flow('MatProduct').rows
  const ofBill = {matId: style, billId, bizType, numType: '0', invKey: 'invNum', wrapper: true, pageSize: 0}
  expect(ask('inv-matProductInvSkuInoutFlow', ofBill).rows).toMatchObject([
    {num: 1, qzCaption: {spec1Id: '红', spec2Id: 'M'}},
    {num: 1},
  ])
  expect(
    ask('inv-real-time-listSkuByMatProduct', {jsonParam: {pageNo: 1, pageSize: 0, matId: style, numType: '0'}}).rows,
  ).toMatchObject([{totalNum: 18, skuRealTimes: [{invName: '成品仓', invNum: 11}, {invNum: 7}]}])
  expect(shirt(1).matId).toBe(style)
})

test('garments that are made elsewhere are awaited until all have come, and nobody is owed for them', () => {
  const {ask, books, db, style, color, M, L, shop, invNum} = stocked()
  const products = [M, L].map(spec2Id => ({spec1Id: color, spec2Id, num: 9}))
  const producePlan = {productId: style, plannedDeliveryDate: today(3)}
  const producePlanId = ask('produce-plan-saveFull', {jsonParam: {producePlan, products}}).id
  ask('produce-plan-makeEffective', {id: producePlanId})
  const details = [M, L].map(spec2Id => ({spec1Id: color, spec2Id, num: 5}))
  const {id} = books.save('outsourceProduceBill', {mainBean: {producePlanId}, details})
  const full = () => ask('outsource-produce-bill-getFull', {id, wrapper: true})
  // The default is worked out at each call, so a delivery normally carries the current ver of the
  // bill. Its rows are copied from the bill without their id, which makes them new ones, and
  // relBillDetId ties each to the row it fulfils.
  const takeIn = (nums: number[], relBillVer = full().mainBean.ver): Row =>
    ask('mat-product-pur-bill-saveFull', {
      jsonParam: {
        mainBean: {relBillId: id, relBillVer, srcType: '2'},
        details: full().details.map((line: Row, i: number) => ({
          ...line,
          id: undefined,
          relBillDetId: line.id,
          productId: style,
          num: nums[i],
        })),
      },
    })
  // Read before the first delivery, which changes the ver; used later, it stands for a form that
  // was left open too long.
  const {ver} = full().mainBean
  const awaited = (): Row =>
    ask('inv-matProductInvSkuRealTime', {matId: style, pageSize: 0}).rows.map((row: Row) => row.purchaseNum)
  expect(awaited()).toEqual([5, 5])
  const first = takeIn([5, 2])
  // 5 of 5 and 2 of 5 have come, so 0 and 3 remain.
  expect(awaited()).toEqual([0, 3])
  expect(() => takeIn([0, 3], ver)).toThrow('请刷新')
  expect(full()).toMatchObject({
    mainBean: {totalNum: 10, deliveryNum: 7, matProductCode: 'T1', qzCaption: {receiptFlag: '部分入库'}},
    matProductInfo: {matProductId: style, spec2Names: 'M,L'},
    details: [{deliveryDiffNum: 0}, {deliveryNum: 2, deliveryDiffNum: 3}],
  })
  takeIn([0, 3])
  // 10 and 5 make 15; 6, 2 and 3 make 11. The refused delivery has added nothing.
  expect(invNum(shop, style)).toEqual([15, 11])
  expect(ask('outsource-produce-bill-list', {receiptFlag: '2', billTimeGte: today(-29)}).rows).toMatchObject([
    {id, deliveryNum: 10},
  ])
  expect(ask('mat-product-pur-bill-list', {relBillId: id, pageSize: 0}).rows).toHaveLength(2)
  // The bill can't be taken back while deliveries refer to it.
  expect(() => ask('outsource-produce-bill-deleteBill', {id})).toThrow('请先作废')
  ask('mat-product-pur-bill-deleteBill', {id: first.id})
  // Without the first delivery of 7 only 3 of the 10 have come, so the bill falls back from fully
  // to partly received.
  expect(full().mainBean).toMatchObject({deliveryNum: 3, receiptFlag: 1})
  checkSums(db)
})
