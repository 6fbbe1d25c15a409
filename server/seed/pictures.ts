import sharp from 'sharp'
import type {Files} from '../files'
import type {House} from '../operation'
import {anyOf, sql} from '../store/db'
import {Example} from './example'
import {garmentSvg, logoSvg} from './garments'
import {styles} from './styles'

const colorOf = (props: string | null): string => JSON.parse(props ?? '{}').hexColor ?? '#8CA3B8'

const png = (svg: string) => sharp(Buffer.from(svg)).png().toBuffer()

/**
 * Draws the pictures of the example factory and its styles. Drawing takes its time, so it follows the entries; what a
 * stop has cut short is done at the next start. A style that somebody has saved since keeps what he gave it.
 */
export async function drawExamples(house: House, files: Files) {
  const codes = styles.map(style => style.code)
  const missing = house.db.all(sql`select style.id, code, style.factoryId, props from style
    join dict on dict.id = cast(spec1Ids as integer)
    where code ${anyOf(codes)} and imgIds is null and style.ver = 1`)
  if (!missing.length) return
  const {books} = new Example(house)
  const logo = await files.save(books.who.factoryId, '南口制衣厂.png', await png(logoSvg))
  house.db.run(sql`update factory set headImgId = ${logo} where id = ${books.who.factoryId} and headImgId is null`)

  const drawn = missing.map(async ({id, code, factoryId, props}) => {
    const garment = styles.find(style => style.code === code)?.garment ?? 'sweater'
    const picture = await png(garmentSvg(garment, colorOf(props)))
    return {id, imgIds: await files.save(factoryId, `${code}.png`, picture)}
  })
  for (const {id, imgIds} of await Promise.all(drawn)) books.change('style', id, {imgIds})
}
