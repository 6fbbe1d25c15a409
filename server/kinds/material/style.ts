import {DictCodes} from '@/core/enums'
import {categoryNames} from '../../fixed/categories'
import type {Books} from '../../store/books'
import {namesOf} from '../../store/captions'
import {anyOf, type Sql, sql} from '../../store/db'
import {code, files, ids, idsIn, int, json, money, price, rate, ref, text} from '../../store/fields'
import {record} from '../../store/kind'
import {sum} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {newBillNo, newId} from '../../store/write'

/** A model of garment, in its colours and sizes. */
export const style = record({
  title: '款号',
  fields: {
    code: text({search: true, order: true}),
    name: text({need: '商品名称', search: true, order: true}),
    imgIds: files(),
    lineDraftImgIds: files(),
    srcType: code({1: '本厂', 2: '客供'}, {title: '来源'}),
    providerClientId: ref('client', {title: '客户'}),
    productionType: code({0: '未设置', 1: '面料', 2: '纱线'}, {title: '生产类型'}),
    spec1Ids: ids('dict', {need: '颜色'}),
    spec2Ids: ids('dict', {need: '尺码'}),
    spec2GroupId: ref('dictGroup', {title: '尺码组'}),
    costSpec2Id: ref('dict', {title: '成本核算规格'}),
    processesFlowId: ref('processFlow', {title: '工序流程'}),
    classId: code(categoryNames, {title: '类别'}),
    year: int({title: '年份'}),
    season: ref('dict', {title: '季节'}),
    numUnitId: ref('dict', {title: '单位'}),
    execStdId: ref('dict', {title: '执行标准'}),
    securityCatId: ref('dict', {title: '安全类别'}),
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
    /** For all processes of one garment. */
    processPrice: price({computed: true}),
    fabricConfigFlag: code({0: '无面料', 1: '有面料'}, {computed: true}),
    accessoriesConfigFlag: code({0: '无辅料', 1: '有辅料'}, {computed: true}),
  },
  lines: {
    processes: {
      processFlowId: ref('processFlow', {title: '工序流程'}),
      processId: ref('process', {need: '工序'}),
      price: price({title: '工价'}),
    },
    otherCosts: {costTypeId: ref('dict', {need: '费用'}), money: money({title: '费用金额'})},
    /** One for each colour and size there has ever been, so that printed labels stay true. */
    skus: {
      spec1Id: ref('dict', {computed: true}),
      spec2Id: ref('dict', {computed: true}),
      barcode: text({computed: true}),
    },
  },
  caption: 'code',
  unique: ['code'],
  keeps: ['code'],
})

style.rules = {
  work(style, lines, books, old) {
    const {db} = books
    style.code ??= newBillNo(db, style.factoryId, 'K')
    refuseOthers(books, style.spec1Ids, DictCodes.Color, '颜色')
    refuseOthers(books, style.spec2Ids, DictCodes.Size, '尺码')
    if (!lines.processes.length && style.processesFlowId)
      lines.processes = books.lines('processFlow', 'details', style.processesFlowId).map(({processId}) => ({
        id: newId(db),
        billId: style.id,
        processFlowId: style.processesFlowId,
        processId,
        price: null,
      }))
    style.processPrice = sum(lines.processes.map(process => process.price ?? 0))
    if (old) refuseRemoval(books, style)

    lines.skus = old ? books.lines('style', 'skus', style.id) : []
    const known = new Set(lines.skus.map(({spec1Id, spec2Id}) => `${spec1Id}_${spec2Id}`))
    for (const spec1Id of idsIn(style.spec1Ids))
      for (const spec2Id of idsIn(style.spec2Ids)) {
        if (known.has(`${spec1Id}_${spec2Id}`)) continue
        const id = newId(db)
        lines.skus.push({id, billId: style.id, spec1Id, spec2Id, barcode: barcodeOf(id)})
      }
  },
}

function refuseOthers({db}: Books, ids: string, typeId: string, title: string) {
  const other = db.get(sql`select codeName from dict where id ${anyOf(idsIn(ids))} and typeId <> ${typeId}`)
  if (other) throw new Refusal(`“${other.codeName}”不是${title}`)
}

type Specs = {id: number; factoryId: number; spec1Ids: string; spec2Ids: string}

/** A colour or size stays while there is stock of it, or a plan that makes it: both would be out of sight. */
function refuseRemoval({db}: Books, {id, factoryId, spec1Ids, spec2Ids}: Specs) {
  const isLeft = (color: Sql, size: Sql) =>
    sql`${color} ${anyOf(idsIn(spec1Ids))} and ${size} ${anyOf(idsIn(spec2Ids))}`
  const used = db.get(sql`
    select spec1, spec2 from stock
      where factoryId = ${factoryId} and matId = ${id} and num <> 0 and not (${isLeft(sql`spec1`, sql`spec2`)})
    union all select spec1Id, spec2Id from producePlan plan join producePlan_products on billId = plan.id
      where productId = ${id} and plan.flag in (0, 1) and not (${isLeft(sql`spec1Id`, sql`spec2Id`)})`)
  if (!used) return
  const names = [...namesOf(db, 'dict', [used.spec1, used.spec2]).values()].join(' ')
  throw new Refusal(`${names} 还有库存或生产计划，不能去掉`)
}

/** An EAN-13 of the range that is free for use within a company. */
function barcodeOf(id: number): string {
  const digits = `2${String(id).padStart(11, '0')}`
  const weighed = [...digits].map((digit, i) => Number(digit) * (i % 2 ? 3 : 1))
  return digits + ((10 - (sum(weighed) % 10)) % 10)
}
