import sharp from 'sharp'
import {techSheet} from '../docs/techSheet'
import {sheetXlsx} from '../docs/xlsx'
import type {Files} from '../files'
import type {House} from '../operation'
import type {Books} from '../store/books'
import {anyOf, name, sql} from '../store/db'
import {Example} from './example'
import {garmentSvg, logoSvg} from './garments'
import {accessories, fabrics} from './materials'
import {styles} from './styles'
import {swatchSvg} from './swatches'

type Drawn = {code: string; draw: (color: string) => string}

/** What is drawn in its first colour, and in which column of comma-joined ids that stands. */
const drawings: {table: 'style' | 'fabric' | 'accessories'; colors: string; drawn: Drawn[]}[] = [
  {
    table: 'style',
    colors: 'spec1Ids',
    drawn: styles.map(({code, garment}) => ({code, draw: color => garmentSvg(garment, color)})),
  },
  {
    table: 'fabric',
    colors: 'colorIds',
    drawn: fabrics.map(({code, swatch}) => ({code, draw: color => swatchSvg(swatch, color)})),
  },
  {
    table: 'accessories',
    colors: 'spec2Ids',
    drawn: accessories.map(({code, swatch, color}) => ({code, draw: () => swatchSvg(swatch, color)})),
  },
]

const colorOf = (props: string | null): string => JSON.parse(props ?? '{}').hexColor ?? '#8CA3B8'

const png = (svg: string) => sharp(Buffer.from(svg)).png().toBuffer()

/**
 * Draws the pictures of the example factory, its styles and its materials. Drawing takes its time, so it follows the
 * entries; what a stop has cut short is done at the next start. What somebody has saved since keeps what he gave it.
 */
export async function drawExamples(house: House, files: Files) {
  const {books} = new Example(house)
  const {factoryId} = books.who
  const drawn = drawings.flatMap(({table, colors, drawn}) => {
    const missing = house.db.all(sql`select ${name(table)}.id, code, props from ${name(table)}
      join dict on dict.id = cast(${name(colors)} as integer)
      where code ${anyOf(drawn.map(({code}) => code))} and imgIds is null and ${name(table)}.ver = 1`)
    return missing.map(async ({id, code, props}) => {
      const svg = drawn.find(drawing => drawing.code === code)?.draw(colorOf(props)) ?? ''
      return {table, id, imgIds: await files.save(factoryId, `${code}.png`, await png(svg))}
    })
  })
  if (!drawn.length) return
  const logo = await files.save(factoryId, '南口制衣厂.png', await png(logoSvg))
  house.db.run(sql`update factory set headImgId = ${logo} where id = ${factoryId} and headImgId is null`)
  for (const {table, id, imgIds} of await Promise.all(drawn)) {
    const more = table === 'style' ? {processSheetDocId: await writeTechSheet(books, files, id)} : {}
    books.change(table, id, {imgIds, ...more})
  }
}

/** No screen makes one. */
function writeTechSheet(books: Books, files: Files, id: number) {
  const sheet = techSheet(books, id)
  return files.save(books.who.factoryId, `${sheet.no}.xlsx`, Buffer.from(sheetXlsx(sheet)))
}
