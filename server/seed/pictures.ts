import sharp from 'sharp'
import type {Files} from '../outside/files'
import type {House} from '../request/operation'
import type {Books} from '../store/books'
import {name, sql} from '../store/db'
import {idsIn} from '../store/fields'
import {Example} from './example'
import {garmentSvg, logoSvg} from './garments'
import {accessories, fabrics} from './materials'
import {styles} from './styles'
import {swatchSvg} from './swatches'

type Drawing = {table: 'style' | 'fabric' | 'accessories'; code: string; draw: (color: string) => string}

/** Garments are drawn in the style's first colour. */
const drawings: Drawing[] = [
  ...styles.map(({code, garment}): Drawing => ({table: 'style', code, draw: color => garmentSvg(garment, color)})),
  ...fabrics.map(({code, swatch, color}): Drawing => ({table: 'fabric', code, draw: () => swatchSvg(swatch, color)})),
  ...accessories.map(
    ({code, swatch, color}): Drawing => ({table: 'accessories', code, draw: () => swatchSvg(swatch, color)}),
  ),
]

const png = (svg: string) => sharp(Buffer.from(svg)).png().toBuffer()

/**
 * Draws the pictures of the example factory, its styles and its materials. Drawing takes its time, so it follows the
 * entries; what a stop has cut short is done at the next start. What somebody has saved since keeps what he gave it.
 */
export async function drawExamples(house: House, files: Files) {
  const {books} = new Example(house)
  const {factoryId} = books.who
  const drawn = drawings.flatMap(({table, code, draw}) => {
    const found = house.db.get(sql`select id from ${name(table)}
      where factoryId = ${factoryId} and code = ${code} and imgIds is null and ver = 1`)
    return found
      ? [{table, code, id: found.id as number, svg: draw(table === 'style' ? firstColor(books, found.id) : '')}]
      : []
  })
  if (!drawn.length) return
  const logo = await files.save(factoryId, '南口制衣厂.png', await png(logoSvg))
  house.db.run(sql`update factory set headImgId = ${logo} where id = ${factoryId} and headImgId is null`)
  const saved = drawn.map(async ({code, svg, ...record}) => ({
    ...record,
    imgIds: await files.save(factoryId, `${code}.png`, await png(svg)),
  }))
  for (const {table, id, imgIds} of await Promise.all(saved)) {
    books.change(table, id, {imgIds})
  }
}

function firstColor(books: Books, styleId: number): string {
  const [color = 0] = idsIn(books.find('style', styleId).spec1Ids)
  return books.find('dict', color).props?.hexColor ?? '#8CA3B8'
}
