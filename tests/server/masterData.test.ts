/*
 * Checks how master data is saved, disabled, brought back, found and named: partners, staff,
 * departments, roles, processes, colours, sizes, units and code lists. The tests that store
 * something start from a testFactory of their own, so none relies on another's records. They work
 * mainly through ask, which takes the name of an operation and its fields, while books reads or
 * changes a record directly. master shortens the saves that many of them share. Where a save must
 * be refused, the test looks for a telling part of the message.
 */
import {expect, test} from 'vitest'
import {permissionMap} from '@/core/permissionMap'
import {billTypeName} from '../../server/fixed/billTypes'
import {pinyin} from '../../server/fixed/pinyin'
import type {Row} from '../../server/store/db'
import {allTables} from '../../server/store/tables'
import {testFactory} from './factory'

/**
 * Takes the first of the three fields that is neither null nor undefined; an empty name would be
 * kept as it is.
 */
const names = ({rows}: {rows: Row[]}) => rows.map(row => row.name ?? row.codeName ?? row.groupName)

/**
 * Wraps ask for saves that answer the record's id in val. typeId is passed on as given, and the
 * tests send it both as a number and as text.
 */
function master(ask: (operation: string, fields?: Row) => any) {
  const save = (operation: string, jsonParam: Row) => ask(operation, {jsonParam}).val as number
  return {
    save,
    process: (name: string) => save('produce-process-save', {name, consumerMatTypeBit: 0}),
    entry: (typeId: number | string, codeName: string, more = {}) => save('dict-save', {typeId, codeName, ...more}),
  }
}

test('what a save does not send is emptied or kept, as each form means it', () => {
  const {ask, books} = testFactory()
  const {save, process, entry} = master(ask)
  const process1 = process('套口')
  const needle = entry(13006, '12针')
  // Each record is saved in full and then again with less. A client's phone and remark and a
  // supplier's level are emptied when they aren't sent, but the processes of a factory and the
  // props of a dict entry are kept. An empty text empties the field, as with the supplier's
  // bankCard. What a factory sends as process is read back as processIds.
  const cases: [save: string, get: string, full: Row, edit: Row, after: Row][] = [
    [
      'client-save',
      'client-get',
      {name: '云裳', code: 'K1', level: '1', phone: '139', remark: '月结'},
      {name: '云裳', code: 'K1', level: '1'},
      {code: 'K1', level: 1, phone: undefined, remark: undefined},
    ],
    [
      'provider-save',
      'provider-get',
      {name: '锦绣', typeId: '1', level: '2', bankCard: '0062', addressDetail: '柯桥'},
      {name: '锦绣', typeId: '2', bankCard: '', addressDetail: '柯桥'},
      {typeId: 2, level: undefined, bankCard: undefined, addressDetail: '柯桥'},
    ],
    [
      'processing-factory-save',
      'processing-factory-get',
      {name: '大朗', process: String(process1), needleTypes: String(needle), phone: '138'},
      {name: '大朗', phone: '138'},
      {typeId: 1, processIds: String(process1), needleTypes: undefined, phone: '138'},
    ],
    [
      'staff-saveStaff',
      'staff-getStaff',
      {name: '小凤', staffType: 2, phone: '138', processIds: String(process1), bankCard: '007', bankName: '工行'},
      {name: '小凤', staffType: 2, phone: '138', processIds: String(process1)},
      {processNames: '套口', bankCard: undefined, bankName: undefined},
    ],
    [
      'dict-save',
      'dict-get',
      {typeId: 13003, codeName: '匹', props: {defaultConversionRate: 50}},
      {typeId: '13003', codeName: '卷'},
      {codeName: '卷', props: '{"defaultConversionRate":50}'},
    ],
  ]
  for (const [saveKey, getKey, full, edit, after] of cases) {
    const id = save(saveKey, full)
    // The id goes out as text and the same number must come back, which shows an edit and not a
    // second record.
    expect(save(saveKey, {...edit, id: String(id)})).toBe(id)
    // toMatchObject fails on an expected undefined when the key isn't there at all. So the answer
    // is laid over `after`: an emptied field that isn't answered still counts as undefined, while
    // one that kept its value overrides it and fails.
    expect({...after, ...ask(getKey, {id: String(id), wrapper: 'true'})}, saveKey).toMatchObject(after)
  }

  const depId = save('department-save', {name: '车间', parentId: books.where('department', {})[0]?.id})
  // code isn't among the fields sent below, so it is set directly; a save with only id and name
  // must leave both it and the parent alone.
  books.change('department', depId, {code: 'CJ'})
  save('department-save', {id: depId, name: '一车间'})
  expect(books.find('department', depId)).toMatchObject({name: '一车间', code: 'CJ', parentId: expect.any(Number)})
  const [gm] = books.where('role', {code: 'gm'})
  // Neither code nor funcCodes is sent with the new name, and both have to stay, or the role would
  // lose its permissions.
  save('role-save', {id: gm?.id, name: '老板'})
  expect(books.find('role', gm?.id ?? 0)).toMatchObject({name: '老板', code: 'gm', funcCodes: gm?.funcCodes})
})

test('a disabled record leaves the choosers, keeps its name, and shows it where it is used', () => {
  const {ask} = testFactory()
  const {save, process} = master(ask)
  const parentId = ask('department-list').rows[0].id
  const cases: [key: string, jsonParam: Row, save?: string][] = [
    ['client', {name: '云裳'}],
    ['provider', {name: '锦绣', typeId: 1}],
    ['processing-factory', {name: '大朗'}],
    ['department', {name: '裁床', parentId}],
    ['inventory', {name: '面料仓', typeId: '1'}],
    ['role', {name: '跟单'}],
    ['produce-process', {name: '缩绒'}],
    ['dict', {typeId: 601, codeName: '藏青'}],
    ['dict', {typeId: '13014', codeName: '藏青', parentCode: '1'}],
  ]
  for (const [key, jsonParam] of cases) {
    const id = save(`${key}-save`, jsonParam)
    const found = (query: Row) => ask(`${key}-list`, query).rows.some((row: Row) => row.id === id)
    ask(`${key}-disable`, {id: String(id)})
    // A disabled record has flag 0: asking for 1, or for at least 1, hides it, while 0, at least 0
    // and no flag at all show it.
    expect([found({flag: 1}), found({flagGte: 1}), found({flagGte: 0}), found({flag: '0'}), found({})], key).toEqual([
      ...[false, false, true, true, true],
    ])
    // A name that says all is there again; a partner has more than that.
    if (key === 'dict' || key === 'produce-process') expect(save(`${key}-save`, jsonParam)).toBe(id)
    else {
      // The other kinds refuse the name and tell the user to enable the record, so that is done as
      // a step of its own.
      expect(() => save(`${key}-save`, jsonParam), key).toThrow('已停用，请启用它')
      ask(`${key}-enable`, {id: String(id)})
    }
    // Either way the record is in use again by now, so the same name is a plain duplicate.
    expect(() => save(`${key}-save`, jsonParam), key).toThrow('已存在')
  }

  const cutting = process('裁剪')
  save('produce-process-flow-saveFull', {mainBean: {name: '卫衣'}, details: [{processId: cutting, showOrder: 0}]})
  ask('produce-process-disable', {id: cutting})
  // The process is renamed while it is disabled. The flow must show the new name, so it can't be
  // holding a copy of the old one.
  save('produce-process-save', {id: cutting, name: '裁布'})
  expect(ask('produce-process-flow-findList', {wrapper: true}).rows[0].processList).toMatchObject([{name: '裁布'}])
})

test('lists find what was typed, by whole ids and without wildcards', () => {
  const {ask} = testFactory()
  const {save, process, entry} = master(ask)
  // map also hands over the index and the array, which process ignores because it takes one
  // parameter.
  const [cut, sew, iron] = ['裁剪', '车缝', '整烫'].map(process)
  // The underscore here and the percent sign in 只裁100% are wildcards of SQL's LIKE, so a search
  // that doesn't escape them would find too much.
  const needle = entry('13006', '12针_粗')
  save('processing-factory-save', {name: '全做', process: `${cut},${sew},${iron}`, needleTypes: `${needle}`})
  save('processing-factory-save', {name: '只裁100%', process: `${cut}`})
  const worker = (name: string, processIds: string) =>
    save('staff-saveStaff', {staffType: 2, name, phone: '13900000000', processIds})
  worker('王大勇', `${cut}`)
  worker('黄秀英', `${sew},${iron}`)

  const doing = 'product-process-factory-findWithVuzavad'
  // A factory must do all the processIds asked for: cutting with sewing finds only 全做. An empty
  // filter doesn't narrow the list, and the first three digits of an id find nothing. 针%粗 finds
  // nothing either, since the name has an underscore in that place. Of two matches the one saved
  // later comes first. staff-list leaves the workers out unless staffType 2 is asked for.
  const cases: [operation: string, query: Row, found: string[]][] = [
    [doing, {processIds: ''}, ['只裁100%', '全做']],
    [doing, {processIds: `${cut}`, processId: `${cut}`, flag: 1}, ['只裁100%', '全做']],
    [doing, {processIds: `${cut},${sew}`}, ['全做']],
    [doing, {processIds: String(cut).slice(0, 3)}, []],
    [doing, {searchToken: '针_粗'}, ['全做']],
    [doing, {searchToken: '针%粗'}, []],
    ['processing-factory-list', {searchToken: '0%'}, ['只裁100%']],
    ['staff-listByProcess', {processId: '', staffType: 2, flagGte: 1}, ['黄秀英', '王大勇']],
    ['staff-listByProcess', {processId: `${iron}`}, ['黄秀英']],
    ['staff-list', {}, ['厂长']],
    ['staff-list', {staffType: 2, searchToken: '139'}, ['黄秀英', '王大勇']],
    ['staff-list', {authFlag: 0}, []],
    ['staff-list', {roleCode: 'gm'}, ['厂长']],
    ['staff-list', {roleCode: 'designer'}, []],
    ['process-template-list', {productionType: 2, searchToken: '套口'}, ['套口']],
  ]
  for (const [operation, query, found] of cases)
    expect(names(ask(operation, query)), JSON.stringify([operation, query])).toEqual(found)
  // toMatchObject also compares the length of an array, so 只裁100%, which doesn't sew, can't be
  // among the rows. qzCaption holds the readable names under the keys of the ids.
  expect(ask('produce-process-factory-list', {processId: sew, wrapper: 'true'}).rows).toMatchObject([
    {processId: sew, qzCaption: {vuzavadId: '全做', processId: '车缝'}},
  ])
})

test('colours, sizes and colour cards keep their order, names and suppliers', () => {
  const {ask} = testFactory()
  const {save, entry} = master(ask)
  const colors = ['黑色', '绿色', '藏青'].map(name => entry(601, name, {bizCode: name === '黑色' ? 'BK_1' : ''}))
  const list = (query = {}) => ask('dict-list', {typeId: '601', pageSize: 0, ...query})
  // 藏 can be read cang or zang, so 藏青 carries both spellings; the ü of 绿 is written v.
  expect(list().rows.map((row: Row) => row.namepy)).toEqual(['heise', 'lvse', 'cangqing zangqing'])
  // The search finds BK_1 in spite of the small k, and takes the underscore literally.
  expect(names(list({bizCodeNameLike: 'k_'}))).toEqual(['黑色'])
  expect(names(list({codeNameLike: '色', searchToken: '色'}))).toEqual(['黑色', '绿色'])
  // The reversed list is numbered from 1: 藏青 1, 绿色 2, 黑色 3.
  const order = colors.toReversed().map((id, i) => ({id, showOrder: i + 1}))
  ask('dict-setShowOrderBatch', {jsonParam: order})
  expect(names(list())).toEqual(['藏青', '绿色', '黑色'])
  // With every colour at 1 the order is a tie, and sorting by showOrder must settle it just as the
  // plain list does.
  ask('dict-setShowOrderBatch', {jsonParam: order.map(({id}) => ({id, showOrder: 1}))})
  expect(names(list({orderBy: 'showOrder'}))).toEqual(names(list()))
  const unit = ask('dict-list', {typeId: '13003'}).rows[1].id
  // The same operation that orders colours refuses a unit, even with a single record in the batch.
  expect(() => ask('dict-setShowOrderBatch', {jsonParam: [{id: unit, showOrder: 0}]})).toThrow('权限')
  // Names are joined with commas, as in childNames below, where `S,M` would look like two sizes.
  expect(() => entry(605, 'S,M')).toThrow('逗号')
  expect(() => entry(605, '')).toThrow('请填写名称')
  // The id belongs to a colour, and an edit can't turn it into a size.
  expect(() => save('dict-save', {id: colors[0], typeId: 605, codeName: 'S'})).toThrow('类型')

  const sizes = ['S', 'M', 'L'].map(name => entry('605', name))
  const group = {groupName: '标准码', typeId: '605'}
  // L stands before S, because a group keeps the order it was given and not the one in which the
  // sizes were entered.
  const details = [sizes[2], sizes[0]].map(codeValue => ({codeValue: String(codeValue)}))
  const groupId = save('dict-group-saveFull', {mainBean: group, details})
  // The lines sent replace the stored ones: L and S are sent again without ids, and the group ends
  // up with three lines, not five.
  save('dict-group-saveFull', {mainBean: {...group, id: `${groupId}`}, details: [...details, {codeValue: sizes[1]}]})
  expect(ask('dict-group-findList', {typeId: '605', flag: 1, wrapper: 'true'}).rows).toMatchObject([
    {groupName: '标准码', childNames: 'L,S,M', childCodeValues: `${sizes[2]},${sizes[0]},${sizes[1]}`},
  ])
  expect(ask('dict-group-getFull', {id: groupId, wrapper: true}).details[0]).toMatchObject({
    codeValue: String(sizes[2]),
    qzCaption: {codeValue: 'L'},
  })
  expect(() => save('dict-group-saveFull', {mainBean: {groupName: '空', typeId: '605'}})).toThrow('请选择尺码')
  // Every line has to be of the group's own type, and the message names the one that isn't.
  expect(() =>
    save('dict-group-saveFull', {mainBean: {groupName: '错', typeId: '605'}, details: [{codeValue: colors[0]}]}),
  ).toThrow('“黑色”不是尺码')

  const providerId = save('provider-save', {name: '锦绣', typeId: 1})
  const cards = ['32支', '40支'].map(name => entry(13001, name, {props: {providerId: String(providerId)}}))
  // Both cards get a 101#, and neither is refused: the same name may stand under different
  // parents.
  const numbers = cards.map(card => entry(13002, '101#', {parentCode: String(card), props: {hexColor: '#fff'}}))
  ask('dict-disable', {id: String(numbers[0])})
  // Only a number of the first card was disabled, so the card itself still counts as in use.
  expect(names(ask('dict-findColorCard', {providerId, flag: '1'}))).toEqual(['32支', '40支'])
  // The card goes on listing its disabled number, with flag 0. providerId was sent as text inside
  // props and is answered as a number beside the card's name.
  expect(ask('dict-getColorCard', {codeValue: String(cards[0]), wrapper: 'true', searchToken: '101'})).toMatchObject({
    codeName: '32支',
    providerId,
    qzCaption: {providerId: '锦绣'},
    details: [{codeValue: String(numbers[0]), flag: 0, props: '{"hexColor":"#fff"}'}],
  })
  expect(() => entry(13001, '外来', {props: {providerId: 7}})).toThrow('供应商不存在')

  const cost = ask('dict-saveOrEnable', {jsonParam: {typeId: '13017', codeName: '运费'}})
  ask('dict-disable', {id: cost.val})
  // Saving the name of a disabled entry answers that entry's id again instead of making a second
  // one.
  expect(ask('dict-saveOrEnable', {jsonParam: {typeId: '13017', codeName: '运费'}})).toMatchObject({
    val: cost.val,
    codeValue: String(cost.val),
  })
  // It only adds: whoever may do that may not rename what is there.
  ask('dict-saveOrEnable', {jsonParam: {typeId: '13017', codeName: '打样费', id: cost.val}})
  expect(names(ask('dict-list', {typeId: '13017', flag: 1}))).toEqual(['运费', '打样费'])
})

test('processes come from templates once, and flows keep their steps in order', () => {
  const {ask} = testFactory()
  const {save, process} = master(ask)
  const template = ask('process-template-list', {productionType: 1, productType: 28, flag: 1, pageSize: 0}).rows[0]
  const copy = () => ask('mat-process-copyProcessFromTemplate', {processTemplateId: template.id})
  const copied = copy()
  expect(copied).toMatchObject({name: template.name, templateId: template.id, flag: 1, code: expect.any(String)})
  // Tapped again, it is the one that is there, though it was disabled.
  ask('produce-process-disable', {id: copied.id})
  expect(copy()).toMatchObject({id: copied.id, flag: 1})

  const sewing = process('手工')
  const bits = () => ask('produce-process-list', {pageSize: 0}).rows.map((row: Row) => row.consumerMatTypeBit)
  const mark = (consumerMatTypeBit: number, ...details: Row[]) =>
    ask('mat-process-batchSetConsumerMatTypeBit', {jsonParam: {details, consumerMatTypeBit}})
  // The later one comes first: 手工 was saved with 0, and the copy has 1 from the start.
  expect(bits()).toEqual([0, 1])
  // The value is a set of bits, and a mark touches just the one it names. 手工 goes from 0 to 2; the
  // copy goes from 1 to 3 and then, with bit 1 unchecked, to 2. The mark without details changes
  // nothing.
  mark(2, {processId: sewing, checked: 1}, {processId: copied.id, checked: 1})
  mark(1, {processId: copied.id, checked: 0})
  mark(1)
  expect(bits()).toEqual([2, 2])

  const flow = (details: Row[], id?: number) =>
    save('produce-process-flow-saveFull', {mainBean: {id, name: '短'}, details})
  expect(() => flow([])).toThrow('请添加工序')
  const id = flow([{processId: sewing, showOrder: 0}])
  // The steps are sent against their showOrder, which decides and not the place in the array: the
  // copy has 0 and comes first.
  flow(
    [
      {processId: sewing, showOrder: 1},
      {processId: copied.id, showOrder: 0},
    ],
    id,
  )
  expect(ask('produce-process-flow-getFull', {id, wrapper: true}).details).toMatchObject([
    {processId: copied.id, qzCaption: {processId: copied.name}},
    {processId: sewing},
  ])
  expect(names({rows: ask('produce-process-flow-findList', {flag: 1}).rows[0].processList})).toEqual([
    copied.name,
    '手工',
  ])
})

test('what was removed where it is chosen can be entered there again', () => {
  const {ask} = testFactory()
  const reason = {jsonParam: {typeId: '13016', codeName: '借用'}}
  const {id, codeValue} = ask('dict-save', reason)
  ask('dict-disable', {id})
  // A disabled entry doesn't block its name: the plain save answers the same record, which the
  // list then shows as the only one in use.
  expect(ask('dict-save', reason)).toMatchObject({val: id, codeValue})
  expect(ask('dict-list', {typeId: '13016', flag: 1}).rows).toMatchObject([{id, codeName: '借用'}])
  expect(() => ask('dict-save', reason)).toThrow('已存在')

  // With the code that was typed now.
  const color = {typeId: 601, codeName: '藏青'}
  const {val} = ask('dict-save', {jsonParam: {...color, bizCode: 'ZQ'}})
  // A blank code doesn't wipe the stored one, but a typed code replaces it: ZQ survives the first
  // round and becomes NV in the second.
  for (const [typed, kept] of [
    ['', 'ZQ'],
    ['NV', 'NV'],
  ]) {
    // Each round has to start from a disabled entry, since one in use would be refused as a
    // duplicate.
    ask('dict-disable', {id: val})
    expect(ask('dict-save', {jsonParam: {...color, bizCode: typed}}).val).toBe(val)
    expect(ask('dict-get', {id: val})).toMatchObject({flag: 1, codeName: '藏青', bizCode: kept})
  }
})

test('departments stay one tree', () => {
  const {ask} = testFactory()
  const {save} = master(ask)
  const top = ask('department-list').rows[0].id
  const production = save('department-save', {name: '生产部', parentId: String(top)})
  const cutting = save('department-save', {name: '裁床', parentId: production})
  expect(() => save('department-save', {name: '无上级'})).toThrow('请选择上级部门')
  // Each pair would close a loop: 裁床 lies below 生产部, which lies below the top, and no department
  // can be its own parent.
  for (const [id, parentId] of [
    [top, cutting],
    [production, cutting],
    [cutting, cutting],
  ])
    expect(() => save('department-save', {id, name: 'x', parentId})).toThrow('下级部门')
  // An edit may leave the parent out, though a new department may not.
  save('department-save', {id: top, name: '厂部'})
})

test('every code list has its codes, and each bill has its name there', () => {
  const {ask} = testFactory()
  // toEqual compares place by place, so the order of the codes is fixed as well, such as -1
  // standing last among the plan flags.
  const codes: Record<string, number[]> = {
    domainMatTypeBit: [1, 2],
    domainInventoryType: [1, 2, 4],
    domainProviderType: [1, 2, 3],
    domainReceiptFlag: [0, 1, 2, 3],
    domainReceiveFlag: [0, 1, 2, 3],
    domainProduceCroppingFlag: [0, 1, 2, 3],
    domainProducePlanFlag: [0, 1, 3, -1],
    domainProduceProduceFlag: [0, 1, 2],
    domainInvBillType: [
      ...[2000, 2100, 2200, 2300, 2400, 3300, 4000, 4100, 4200, 4300, 7100, 7200, 7300, 7400, 9100, 10100, 10200],
    ],
    domainBillTypeForFabric: [2000, 2300, 4000, 4200, 7100, 7200, 7300, 7400],
    domainBillTypeForAccessories: [2100, 2400, 4100, 4300, 7100, 7200, 7300, 7400],
    domainBillTypeForMatProduct: [2200, 3300, 7100, 7200, 7300, 7400, 9100, 10100, 10200],
    domainBillTypeForFinFabricProvider: [2000, 2300, 10300],
    domainBillTypeForFinAccessoriesProvider: [2100, 2400, 10300],
    domainBillTypeForFinMatProductProvider: [2200, 10300],
    domainBillTypeForFinProcessVuzavad: [6200, 10300],
  }
  for (const [domain, expected] of Object.entries(codes)) {
    const {options} = ask('direct-codes', {domain})
    expect(
      options.map((option: Row) => option.code),
      domain,
    ).toEqual(expected)
    // One Chinese character is enough to pass; an empty name or a bare number isn't.
    for (const {value} of options) expect(value).toMatch(/\p{Script=Han}/u)
  }
  // Whatever it is called where it is printed.
  for (const {kind} of allTables())
    if (kind.bill && kind.type) expect(billTypeName(kind.type)).toMatch(/\p{Script=Han}/u)
})

test('one colour or size isn’t taken twice for its capitals, widths or blanks', () => {
  const {ask, books} = testFactory()
  const {save, entry} = master(ask)
  const [XL, black] = [entry(605, 'XL'), entry(601, '黑色')]
  // Small letters, full-width letters and a blank in between all come to the same name, and the
  // message shows the record as it is stored.
  for (const name of ['xl', 'ＸＬ', 'X L']) expect(() => entry(605, name), name).toThrow('“XL”已存在')
  expect(() => entry(601, '黑 色')).toThrow('“黑色”已存在')
  const other = entry(605, 'XXL')
  // Renaming an existing record is held to the same rule as entering a new one.
  expect(() => save('dict-save', {id: other, typeId: 605, codeName: 'xl'})).toThrow('“XL”已存在')
  // A record doesn't clash with itself, so its own capitals can be changed.
  save('dict-save', {id: XL, typeId: 605, codeName: 'xl'})
  ask('dict-disable', {id: black})
  // The spelling with a blank finds the disabled 黑色 and brings it back, and the stored name stays
  // as it was first written.
  expect(entry(601, '黑 色')).toBe(black)
  expect(books.find('dict', black)).toMatchObject({codeName: '黑色', flag: 1})
})

test('a process that was taken over and renamed leaves its name to another', () => {
  const {ask} = testFactory()
  const {save} = master(ask)
  const copy = () => ask('mat-process-copyProcessFromTemplate', {processTemplateId: 5})
  const first = copy()
  // The whole record is sent back, id and templateId included, with nothing but the name changed.
  save('produce-process-save', {...first, name: '平车'})
  // The renamed process no longer stands for the template, so this copy is a new record with the
  // template's name; the copy after it finds this one and adds nothing.
  const second = copy()
  expect(second).toMatchObject({name: first.name, templateId: 5})
  expect(second.id).not.toBe(first.id)
  expect(copy().id).toBe(second.id)
})

test('a unit says what is counted in it, and that of yarn stays the kilogram whatever it is called', () => {
  const {ask, books} = testFactory()
  const {save} = master(ask)
  const idOf = (codeName: string) => books.where('dict', {typeId: '13003', codeName})[0]?.id ?? 0
  const [kilo, metre] = [idOf('千克'), idOf('米')]
  const details = [{colorId: books.save('dict', {mainBean: {typeId: '13002', codeName: '1'}}).id}]
  const yarn = (numUnit: number) => books.save('fabric', {mainBean: {name: '羊毛', typeId: 2, numUnit}, details})
  // countedIn is empty while nothing uses the unit, and names the yarn once one has been saved
  // with it.
  expect(ask('dict-get', {id: kilo}).countedIn).toBe('')
  yarn(kilo)
  expect(ask('dict-get', {id: kilo}).countedIn).toBe('“羊毛”')
  save('dict-save', {id: kilo, typeId: 13003, codeName: '净重'})
  yarn(kilo)
  // The rule goes by the record and not by its name: the renamed unit was accepted just above, and
  // the metre is refused. The message still says 千克.
  expect(() => yarn(metre)).toThrow('按千克计算')
  expect(ask('dict-list', {typeId: 13003, isWeight: 1}).rows).toMatchObject([{id: kilo}])
})

test('who can’t bring a disabled name back learns whom to ask', () => {
  const factory = testFactory()
  const {ask, answer, books, signIn} = factory
  const {save, entry} = master(ask)
  const id = entry(601, '藏青')
  ask('dict-disable', {id})
  const roleIds = save('role-save', {name: '设计'})
  // The role gets a single permission, the one to add, which doesn't extend to enabling the
  // disabled colour.
  ask('saveRoleFunc', {jsonParam: {roleId: roleIds, funcCodes: [permissionMap.workbench.basic.matCode.add.id]}})
  const staffId = save('staff-saveStaff', {name: '小凤', staffType: 1, roleIds: String(roleIds)})
  ask('staff-add-auth', {staffId, phone: '13911112222'})
  const sessionId = signIn('13911112222')
  const jsonParam = {typeId: 601, codeName: '藏青'}
  // answer hands the refusal back as msg, where ask throws it, and works for whoever the session
  // belongs to. The message has to name the owner of the factory, not the person who asked.
  const {msg} = answer({apiKey: 'qz-fact-erp-dict-save', sessionId, jsonParam})
  expect(msg).toBe(`“藏青”已存在但已停用，请联系${books.find('staff', factory.owner.id).name}启用它`)
})

test('pinyin of what factories name', () => {
  // Digits stay, capitals become small letters, and the syllables are joined without blanks.
  expect(['米杏', '咖啡色', '雾霾蓝', '玫瑰红2号', 'XL加肥', '阿', '做'].map(pinyin)).toEqual([
    ...['mixing', 'kafeise', 'wumailan', 'meiguihong2hao', 'xljiafei', 'a', 'zuo'],
  ])
})
