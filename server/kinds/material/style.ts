import {randomBytes} from 'node:crypto'
import {cellKey} from '@/core/cell'
import {DictCodes} from '@/core/enums'
import {categoryNames} from '../../fixed/categories'
import {salesLines} from '../../ledger/deliveries'
import type {Books} from '../../store/books'
import {namesOf} from '../../store/captions'
import {anyOf, type Row, type Sql, sql} from '../../store/db'
import {code, files, ids, idsIn, int, json, money, price, rate, ref, text} from '../../store/fields'
import {type ListsOf, record} from '../../store/kind'
import {sum} from '../../store/num'
import {Question, Refusal} from '../../store/refusal'
import {newId} from '../../store/write'
import {equipPlans, followStyle} from '../produce/planCopies'
import {employers} from './buyers'
import {accessoryUsage, fabricUsage} from './usageFields'

/** A model of garment, in its colours and sizes. */
export const style = record({
  title: '款号',
  fields: {
    code: text({search: true, order: true}),
    /** By which others call it: the code, or without one the name. */
    label: text({computed: true, hidden: true}),
    name: text({need: '商品名称', search: true, order: true}),
    imgIds: files(),
    lineDraftImgIds: files(),
    srcType: code({1: '本厂', 2: '客供'}, {title: '来源'}),
    providerClientId: ref('client', {title: '客户'}),
    productionType: code({0: '未设置', 1: '面料', 2: '纱线'}, {title: '生产类型'}),
    spec1Ids: ids('dict', {of: DictCodes.Color, need: '颜色'}),
    spec2Ids: ids('dict', {of: DictCodes.Size, need: '尺码'}),
    spec2GroupId: ref('dictGroup', {title: '尺码组'}),
    costSpec2Id: ref('dict', {of: DictCodes.Size, title: '成本核算规格', retired: true}),
    processesFlowId: ref('processFlow', {title: '工序流程'}),
    classId: code(categoryNames, {title: '类别'}),
    year: int({title: '年份'}),
    season: ref('dict', {of: DictCodes.Season, title: '季节'}),
    numUnitId: ref('dict', {of: DictCodes.ProductUnit, title: '单位'}),
    execStdId: ref('dict', {of: DictCodes.ExecutiveStandards, title: '执行标准'}),
    securityCatId: ref('dict', {of: DictCodes.SecurityCategory, title: '安全类别'}),
    salePrice: price({title: '销售价'}),
    fabricIngredient: text(),
    liningIngredient: text(),
    fillerIngredient: text(),
    designer: ref('staff', {title: '设计师'}),
    patternMaker: ref('staff', {title: '样板师'}),
    technologist: ref('staff', {title: '工艺师'}),
    carTypesetter: ref('staff', {title: '车版师'}),
    paperMaker: ref('staff', {title: '纸样师'}),
    sampleFlag: code({0: '否', 1: '是'}, {title: '样衣'}),
    sampleCode: text(),
    remark: text(),
    overallAttrition: rate({title: '面料损耗'}),
    accessoriesOverallAttrition: rate({title: '辅料损耗'}),
    accessoriesSplitSpecs: code({0: '不分尺码', 1: '分尺码'}, {title: '辅料用量'}),
    /** Grams by size, of knitwear. */
    spec2FabricWeightMapping: json<Record<string, unknown>>(),
    /** A secret, of which the addresses of its sheet for the workshop are made. */
    processSheetDocId: text({computed: true, hidden: true}),
    /** For all processes of one garment. */
    processPrice: price({computed: true, seenBy: employers}),
    fabricConfigFlag: code({0: '无面料', 1: '有面料'}, {computed: true}),
    accessoriesConfigFlag: code({0: '无辅料', 1: '有辅料'}, {computed: true}),
  },
  lines: {
    fabrics: fabricUsage,
    accessories: accessoryUsage,
    processes: {
      processFlowId: ref('processFlow', {title: '工序流程'}),
      processId: ref('process', {need: '工序'}),
      price: price({title: '工价', seenBy: employers}),
    },
    otherCosts: {
      costTypeId: ref('dict', {of: DictCodes.OtherCosts, need: '费用'}),
      money: money({title: '费用金额', seenBy: employers}),
    },
    /** One for each colour and size there has ever been, so that printed labels stay true. */
    skus: {
      spec1Id: ref('dict', {computed: true}),
      spec2Id: ref('dict', {computed: true}),
      barcode: text({computed: true}),
    },
  },
  caption: 'label',
  // Usage lines follow their material's own unit and price.
  ignores: ['price', 'fabricUnit', 'accessoriesUnit'],
})

style.rules = {
  work(style, lines, books, old) {
    style.label = style.code ?? style.name
    if (style.code && style.code !== old?.code) refuseTaken(books, style.id, style.code)
    if (old?.code && !style.code) askAboutNumber(books, style.id, old.code)
    style.processSheetDocId ||= randomBytes(15).toString('hex')
    if (old) refuseRemoval(books, old, style)
    completeUsage(style, lines)
    style.processPrice = sum(lines.processes.map(process => process.price ?? 0))
    style.fabricConfigFlag = lines.fabrics.length ? 1 : 0
    style.accessoriesConfigFlag = lines.accessories.length ? 1 : 0
    if (old) followStyle(books, old, style, lines.processes)
    lines.skus = skusOf(books, style)
    putInOrder(style, lines)
    for (const list of ['fabrics', 'accessories', 'processes', 'otherCosts'] as const)
      keepIds(lines[list], books.linesOf('style', list, style.id))
  },
  after(style, _lines, books) {
    equipPlans(books, style)
  },
}

/** The style that has a number, however it is written. */
export const styleNumbered = ({db, who}: Books, code: string, besides = 0) =>
  db.get(sql`select name, flag from style
    where factoryId = ${who.factoryId} and lower(code) = lower(${code}) and id <> ${besides}`)

/** Two garments of one number are cut, packed and sold for each other. Those that have one since before keep it. */
function refuseTaken(books: Books, id: number, code: string) {
  const other = styleNumbered(books, code, id)
  if (other)
    throw new Refusal(`款号${code}已有（${other.name}${other.flag > 0 ? '' : '，已停用'}），请换一个款号`, 'exists')
}

/** The hall knows a running style by its number. */
function askAboutNumber({db, sure}: Books, id: number, code: string) {
  if (!sure || sure.includes(id)) return
  const plan = db.get(sql`select id, billNo from producePlan
    where productId = ${id} and flag in (0, 1) order by id desc`)
  if (!plan) return
  throw new Question(`${code}还在生产（${plan.billNo}），清空商品款号后，单据和标签上只有名称`, {
    ids: [id],
    first: {id: plan.id, billNo: plan.billNo, type: 'producePlan'},
  })
}

type Lines = ListsOf<'style'>
type Losses = {spec1Ids: string; overallAttrition: number | null; accessoriesOverallAttrition: number | null}

/** A line that doesn't say its loss gets the overall one, so that nobody has to ask again whether it has one. */
function completeUsage(style: Losses, {fabrics, accessories}: Lines) {
  const [first = 0] = idsIn(style.spec1Ids)
  const complete = (line: Lines['fabrics'][number] | Lines['accessories'][number], loss: number | null) => {
    line.productSpec1Id ??= first
    line.dosage ??= 0
    line.attrition ??= loss ?? 0
  }
  const places = new Map<number | null, number>()
  for (const line of fabrics) {
    complete(line, style.overallAttrition)
    places.set(line.productSpec1Id, (places.get(line.productSpec1Id) ?? 0) + 1)
    line.showOrder ??= places.get(line.productSpec1Id) ?? 1
  }
  for (const line of accessories) complete(line, style.accessoriesOverallAttrition)
}

/**
 * By colour, material and size, in the style's own order. That is how the app holds them: a style that is read and saved
 * as it was stays as it was.
 */
function putInOrder({spec1Ids, spec2Ids}: Specs, lines: Lines) {
  const [colors, sizes] = [idsIn(spec1Ids), idsIn(spec2Ids)]
  const placeIn = (ids: number[], id: number | null) => (ids.includes(id ?? 0) ? ids.indexOf(id ?? 0) : ids.length)
  const used = new Map<string, number>()
  lines.fabrics = ordered(lines.fabrics, line => [placeIn(colors, line.productSpec1Id), line.showOrder ?? 0])
  lines.accessories = ordered(lines.accessories, line => {
    const {productSpec1Id, productSpec2Id, accessoriesId, spec1Id, spec2Id} = line
    const key = [productSpec1Id, accessoriesId, spec1Id, spec2Id].join('_')
    if (!used.has(key)) used.set(key, used.size)
    return [placeIn(colors, productSpec1Id), used.get(key) ?? 0, placeIn(sizes, productSpec2Id)]
  })
}

/** By the first of its places in which two lines differ. */
const ordered = <Line>(lines: Line[], placesOf: (line: Line) => number[]): Line[] =>
  lines
    .map(line => ({line, places: placesOf(line)}))
    .sort((a, b) => a.places.map((place, i) => place - (b.places[i] ?? 0)).find(Boolean) ?? 0)
    .map(({line}) => line)

/** Most lines come without their ids. They are read in the order of these. */
function keepIds(lines: {id: number}[], old: Row[]) {
  const known = new Set<number>(old.map(line => line.id))
  const added = lines.map(line => line.id).filter(id => !known.has(id))
  const ids = [...known, ...added.sort((a, b) => a - b)]
  lines.forEach((line, i) => {
    line.id = ids[i] ?? line.id
  })
}

/** Once made, a colour and size keeps its id and barcode for good. */
function skusOf(books: Books, {id: billId, spec1Ids, spec2Ids}: Specs): Lines['skus'] {
  const skus = books.lines('style', 'skus', billId)
  const known = new Set(skus.map(({spec1Id, spec2Id}) => cellKey(spec1Id, spec2Id)))
  for (const spec1Id of idsIn(spec1Ids))
    for (const spec2Id of idsIn(spec2Ids)) {
      if (known.has(cellKey(spec1Id, spec2Id))) continue
      const id = newId(books.db)
      skus.push({id, billId, spec1Id, spec2Id, barcode: barcodeOf(id)})
    }
  return skus
}

type Specs = {id: number; factoryId: number; spec1Ids: string; spec2Ids: string}

/**
 * A colour or size stays while there is stock of it, a plan that makes it, or a client who waits for it. What came back of
 * one that went before keeps nobody from changing the others.
 */
function refuseRemoval(books: Books, old: Specs, {id, factoryId, ...specs}: Specs) {
  const {db} = books
  const isIn = ({spec1Ids, spec2Ids}: Pick<Specs, 'spec1Ids' | 'spec2Ids'>, color: Sql, size: Sql) =>
    sql`(${color} ${anyOf(idsIn(spec1Ids))} and ${size} ${anyOf(idsIn(spec2Ids))})`
  const isLeft = (color: Sql, size: Sql) => sql`(${isIn(specs, color, size)} or not ${isIn(old, color, size)})`
  const used = db.get(sql`
    select spec1, spec2 from stock
      where factoryId = ${factoryId} and matId = ${id} and num <> 0 and not (${isLeft(sql`spec1`, sql`spec2`)})
    union all select spec1, spec2 from producePlan plan join progress on forBill = plan.id and step = 'ordered'
      where productId = ${id} and plan.flag in (0, 1) and num <> 0 and not (${isLeft(sql`spec1`, sql`spec2`)})
    union all select localSpec1Id, localSpec2Id from orderDemand
      where +factoryId = ${factoryId} and localSpuId = ${id} and flag = 0
      and not (${isLeft(sql`localSpec1Id`, sql`localSpec2Id`)})
    union all select spec1Id, spec2Id from ${salesLines(books, [sql`productId = ${id}`])}
      where restNum <> 0 and not (${isLeft(sql`spec1Id`, sql`spec2Id`)})`)
  if (!used) return
  const names = namesOf(db, 'dict', [used.spec1, used.spec2])
  throw new Refusal(`${names.get(used.spec1)} ${names.get(used.spec2)} 还有库存、生产计划或客户订单，不能去掉`)
}

/** An EAN-13 of the range that is free for use within a company. */
function barcodeOf(id: number): string {
  const digits = `2${String(id).padStart(11, '0')}`
  const weighed = [...digits].map((digit, i) => Number(digit) * (i % 2 ? 3 : 1))
  return digits + ((10 - (sum(weighed) % 10)) % 10)
}
