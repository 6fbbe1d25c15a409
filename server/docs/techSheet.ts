/*
 * Puts together the sheet by which a style is sewn, and makes and checks the word that opens it
 * without a login of its own. The word carries its day in plain sight and a keyed hash over that
 * day, so it can be checked by making it again, with nothing stored. The sheet itself is read
 * afresh from the style on each call, with ids turned into names and like lines drawn together.
 */
import {createHmac} from 'node:crypto'
import {fabricName} from '../kinds/basedata/parameter'
import type {Books} from '../store/books'
import type {Row} from '../store/db'
import {idsIn} from '../store/fields'
import {today} from '../time'
import {companyName, type Sheet, sharedDays} from './document'

/** The word in the address of a style's sheet, made of its secret: as all links it ends after a time. */
export const techSheetWord = (secret: string, day = today()) =>
  `${day}-${createHmac('sha256', secret).update(day).digest('hex').slice(0, 30)}`

/**
 * The day is taken from the word itself, and the hash binds it: who writes a later day in front no
 * longer has the matching hash. Days compare as text, which works because the year comes first.
 * Without a secret nothing is accepted, since a hash with an empty key could be made by anyone.
 */
export function isTechSheetWord(word: string, secret: string): boolean {
  const day = word.slice(0, 10)
  return !!secret && day > today(-sharedDays) && word === techSheetWord(secret, day)
}

/** What the workshop must know to sew a style. No prices: it hangs at every machine. */
export function techSheet(books: Books, id: number): Sheet {
  const {mainBean: style, fabrics, accessories, processes}: Row = books.get('style', id)
  const materials = new Map<number, Row>([
    ...books.referred('fabric', fabrics, 'fabricId'),
    ...books.referred('accessories', accessories, 'accessoriesId'),
  ])
  const caption = (field: string): string => style.qzCaption[field] ?? ''
  /** A line breaks between them, not amid a size. */
  const listOf = (field: string) => caption(field).replaceAll(',', '、')
  // Where accessories aren't split by size, the lines of the first size stand for all and those of
  // the other sizes are left out. With sizes 7, 8 and 9 a line for 7 stays and lines for 8 and 9
  // go; a line without a size stays too.
  const [, ...otherSizes] = idsIn(style.spec2Ids)
  const isBySize = style.accessoriesSplitSpecs === 1
  const isShown = (line: Row) => isBySize || !otherSizes.includes(line.productSpec2Id)
  // A material that isn't found gives an empty text, and one without a code its name alone.
  const nameOf = (materialId: number) => {
    const {code, name} = materials.get(materialId) ?? {}
    return [code, name].filter(Boolean).join(' ')
  }
  const fabric = fabricName(books)
  const colors = idsIn(style.spec1Ids)
  /** What several colours take alike stands there once. */
  const byColor = (lines: Row[], cellsOf: (line: Row) => string[]) =>
    [...Map.groupBy(lines, line => cellsOf(line).join('\n')).values()].map(alike => {
      // A set, because one colour may occur in several like lines. If a style has three colours, a
      // material alike in all three gets one word for all, and one alike in two lists both names.
      // A style of a single colour shows that colour's name.
      const names = new Set(alike.map(line => line.qzCaption.productSpec1Id as string))
      return [
        ...cellsOf(alike[0] ?? {}),
        names.size > 1 && names.size === colors.length ? '各色' : [...names].join('、'),
      ]
    })
  // The garment colour that `byColor` adds comes last, so it must be the last column of each head
  // too. The size column depends on `isBySize` in both head and cells; changing one alone would
  // shift the row.
  return {
    kind: 'sheet',
    company: companyName(books),
    title: '工艺单',
    no: style.code ?? style.name,
    picture: style.imgIds?.split(',')[0],
    facts: [
      ['款名', style.name],
      ['颜色', listOf('spec1Ids')],
      ['尺码', listOf('spec2Ids')],
      ['面料成分', style.fabricIngredient ?? ''],
      ['里料成分', style.liningIngredient ?? ''],
      ['填充物', style.fillerIngredient ?? ''],
      ['执行标准', caption('execStdId')],
      ['安全类别', caption('securityCatId')],
    ],
    tables: [
      {
        title: '工序',
        texts: 2,
        head: ['工序', '要求'],
        rows: processes.map(({qzCaption}: Row, i: number) => [`${i + 1}. ${qzCaption.processId}`, '']),
      },
      {
        title: fabric,
        texts: 4,
        head: [fabric, '色号', '部位', '成衣颜色'],
        rows: byColor(fabrics, ({fabricId, qzCaption}) => [
          nameOf(fabricId),
          qzCaption.colorId ?? '',
          qzCaption.dosageArea ?? '',
        ]),
      },
      {
        title: '辅料',
        texts: 5,
        head: ['辅料', '颜色规格', ...(isBySize ? ['成衣尺码'] : []), '用量', '成衣颜色'],
        rows: byColor(accessories.filter(isShown), ({accessoriesId, dosage, qzCaption}) => [
          nameOf(accessoriesId),
          [qzCaption.spec2Id, qzCaption.spec1Id].filter(Boolean).join(' '),
          ...(isBySize ? [qzCaption.productSpec2Id ?? ''] : []),
          String(dosage),
        ]),
      },
    ],
  }
}
