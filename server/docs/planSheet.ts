import {numberUtil} from '@/core/numberUtil'
import {needsOf} from '../figures/needs'
import {gramsOfPlan, keyOf, type Usage, usageLists, usagesOf} from '../figures/planMaterials'
import {styleInfos} from '../figures/styleInfo'
import type {Material} from '../fixed/goods'
import {fabricName} from '../kinds/basedata/parameter'
import {isInUse} from '../kinds/material/usageFields'
import {cellsOf} from '../ledger/planProgress'
import type {Books} from '../store/books'
import {namesOf} from '../store/captions'
import {type Row, sql} from '../store/db'
import {idsIn} from '../store/fields'
import type {RecordOf} from '../store/kind'
import {fromInt} from '../store/num'
import {companyName, type Sheet, type Table} from './document'
import {gridOf} from './workSheets'

const {accMul, ceilToFixed, toFixed, toPercent} = numberUtil

/** Which of the style's garments take a material; nothing where all do. */
function garmentsOf(lines: Usage[], {spec1Ids, spec1Names, spec2Ids, spec2Names}: Row): string {
  const some = (field: 'productSpec1Id' | 'productSpec2Id', ids: string, names: string) => {
    const all = idsIn(ids)
    const taking = new Set(lines.map(line => line[field]))
    if (lines.some(line => !line[field]) || all.every(id => taking.has(id))) return ''
    return names
      .split(',')
      .filter((_, at) => taking.has(all[at] ?? 0))
      .join('、')
  }
  const [colors, sizes] = [some('productSpec1Id', spec1Ids, spec1Names), some('productSpec2Id', spec2Ids, spec2Names)]
  return [colors, sizes].filter(Boolean).join(' ')
}

/** What a plan needs of a material, and for which garments. It may have been given others, which it doesn't take. */
function neededBy(books: Books, material: Material, plan: RecordOf<'producePlan'>, made: Row): Row[] {
  const used = Map.groupBy(usagesOf(books, material, [plan.id]).get(plan.id) ?? [], keyOf)
  const needs: Row[] = needsOf(books, material, plan)[usageLists[material]] ?? []
  return needs.flatMap(need => {
    const {fabricId, accessoriesId, colorId, spec1Id = 0, spec2Id = 0} = need
    const lines = used.get(keyOf({matId: fabricId ?? accessoriesId, spec1: colorId ?? spec1Id, spec2: spec2Id}))
    const now = lines?.filter(isInUse) ?? []
    // What the plan took before it went over to another is in garments that are made: nobody cuts more of it.
    if (!lines || !(now.length || need.stdDosage)) return []
    return [{...need, garments: now.length ? garmentsOf(now, made) : `${garmentsOf(lines, made)}已做的`}]
  })
}

/** What there must be for all of the plan's garments. Of yarn one garment takes a share of its weight. */
function materials(title: string, needs: Row[], isYarn = false): Table[] {
  if (!needs.length) return []
  const isForSome = needs.some(need => need.garments)
  const rows = needs.map(({qzCaption: {colorId, spec1Id, spec2Id, numUnit}, ...need}) => {
    const dosage = need.fabricDosage ?? need.accessoriesDosage
    return [
      [need.fabricCode ?? need.accessoriesCode, need.fabricName ?? need.accessoriesName].filter(Boolean).join(' '),
      [colorId, spec2Id, spec1Id].filter(Boolean).join(' '),
      ...(isForSome ? [need.garments || '各色'] : []),
      isYarn ? toPercent(dosage) : String(dosage),
      `${ceilToFixed(need.stdDosage, 2)} ${numUnit}`,
    ]
  })
  return [
    {
      title,
      head: ['名称', '色号规格', ...(isForSome ? ['用于'] : []), isYarn ? '占比' : '单件用量', '需要（含损耗）'],
      rows,
      texts: isForSome ? 3 : 2,
      widths: [3, 2, ...(isForSome ? [2] : []), 1.2, 1.8],
    },
  ]
}

/** Who knits counts in grams: those of each yarn in one garment of a size. Colours that take the same stand together. */
function yarnWeights(books: Books, plan: RecordOf<'producePlan'>, made: Row, ordered: {spec1Id: number}[]): Table[] {
  const grams = gramsOfPlan(books, plan)
  const colors = [...new Set(ordered.map(cell => cell.spec1Id))]
  const lines = (usagesOf(books, 'fabric', [plan.id]).get(plan.id) ?? []).filter(
    line => isInUse(line) && (!line.productSpec1Id || colors.includes(line.productSpec1Id)),
  )
  if (!grams || !lines.length) return []
  const fabrics = books.referred('fabric', lines, 'matId')
  const names = namesOf(books.db, 'dict', colors)
  const weighed = lines.map(({matId, dosage, productSpec1Id}) => ({
    weights: [
      fabrics.get(matId)?.name ?? '',
      ...idsIn(made.spec2Ids).map(size => String(toFixed(accMul(grams(size), fromInt(dosage ?? 0, 6)), 1))),
    ],
    color: names.get(productSpec1Id ?? 0) ?? '',
  }))
  const alike = [...Map.groupBy(weighed, ({weights}) => weights.join()).values()]
  const rows = alike.map(lines => [
    lines.length < colors.length ? lines.map(({color}) => color).join('、') : '各色',
    ...(lines[0]?.weights ?? []),
  ])
  const head = ['颜色', '名称', ...made.spec2Names.split(',')]
  return [{title: '单件用纱（克）', head, rows, texts: 2, widths: [2, 2, ...head.slice(2).map(() => 1)]}]
}

/** What the workshop gets of a production plan. */
export function planSheet(books: Books, id: number): Sheet {
  const stored = books.find('producePlan', id)
  const plan: Row = books.get('producePlan', id).mainBean
  const style = books.find('style', stored.productId)
  const ordered = cellsOf(books.db, id)
    .filter(cell => cell.ordered)
    .map(cell => ({...cell, num: fromInt(cell.ordered, 4)}))
  // Also in colours in which the style no longer comes.
  const [made = {}] = styleInfos(books, [{styleId: style.id, cells: ordered}])
  const caption = (field: string): string => plan.qzCaption[field] ?? ''

  const processes = books.db.all(sql`select name from producePlan_processes line join process on process.id = processId
    where billId = ${id} order by line.id`)
  return {
    kind: 'sheet',
    company: companyName(books),
    title: '生产计划单',
    no: plan.billNo,
    picture: style.imgIds?.split(',')[0],
    facts: [
      ['款号', style.code ?? ''],
      ['款名', style.name],
      // Where a style has one plan only, it is made for all who have ordered since.
      ['客户', (caption('recordClientIds') || caption('clientId')).replaceAll(',', '、')],
      ['交货日期', plan.plannedDeliveryDate ?? ''],
      ['紧急程度', caption('urgencyFlag')],
      ['下单时间', plan.billTime.slice(0, 16)],
      ['下单人', caption('createdBy')],
      ['裁床单号', plan.outCroppingBillNo ?? ''],
      ['备注', plan.remark ?? ''],
    ],
    tables: [
      gridOf(made, ordered, '下单数量'),
      ...materials(fabricName(books), neededBy(books, 'fabric', stored, made), !!gramsOfPlan(books, stored)),
      ...yarnWeights(books, stored, made, ordered),
      ...materials('辅料', neededBy(books, 'accessories', stored, made)),
      {
        title: '工序',
        texts: 4,
        widths: [2, 2, 1.5, 1.5],
        head: ['工序', '加工厂或工人', '完成日期', '签字'],
        rows: processes.map((process, i) => [`${i + 1}. ${process.name}`, '', '', '']),
      },
    ],
    ...(plan.flag < 0 && {isVoid: true}),
  }
}
