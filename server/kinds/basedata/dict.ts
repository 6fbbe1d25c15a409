import {DictCodes} from '@/core/enums'
import {colorCardType, colorNumberType} from '../../fixed/dictTypes'
import {pinyin} from '../../fixed/pinyin'
import type {Books} from '../../store/books'
import {sql} from '../../store/db'
import {int, json, ref, text} from '../../store/fields'
import {type RecordOf, record} from '../../store/kind'
import {Refusal} from '../../store/refusal'
import {idFrom} from '../../store/sent'
import {refuseComma} from './names'

/** Their names are handed out joined by commas. */
const joined: string[] = [
  DictCodes.Color,
  DictCodes.Size,
  DictCodes.PinType,
  DictCodes.AccessoriesSpec,
  DictCodes.AccessoriesColor,
  colorNumberType,
]

type Props = {
  /** Of a colour number. */
  hexColor?: string
  /** Of a colour card. */
  providerId?: unknown
  /** Of a special process: the factory that does it. */
  vuzavadId?: unknown
  /** Of a fabric's unit: what is proposed for one unit bought, in stock units. */
  defaultConversionRate?: unknown
}

/** Colours, sizes, units and all other lists that the factory keeps itself, by their type. */
export const dict = record({
  title: '字典项',
  fields: {
    typeId: text({need: '类型'}),
    codeName: text({need: '名称', search: true, order: true}),
    /** By this other records refer to the entry; it is the entry's id and never changes. */
    codeValue: text({computed: true}),
    bizCode: text(),
    /** The `codeValue` of the colour card to which a colour number belongs. */
    parentCode: text(),
    showOrder: int({order: true}),
    namepy: text({computed: true}),
    props: json<Props>({asText: true}),
    /** What `props` says, as ids with names. */
    providerId: ref('provider', {computed: true, search: true}),
    vuzavadId: ref('processingFactory', {computed: true}),
  },
  caption: 'codeName',
  /** Two suppliers may call their cards the same. */
  unique: ['typeId', 'parentCode', 'providerId', 'codeName'],
  sort: 'showOrder',
})

type Place = Partial<Pick<RecordOf<'dict'>, 'parentCode' | 'providerId'>>

/** "xl", "ＸＬ" and "X L" are one size. */
const bare = (name: string) => name.normalize('NFKC').toLowerCase().replace(/\s/g, '')

/** The entries that have this name already, the one that is written like it first, then those in use. */
export function entriesNamed(books: Books, typeId: string, codeName: string, place: Place = {}) {
  const written = codeName.trim()
  const isSame = (name: string) => name === written || (joined.includes(typeId) && bare(name) === bare(written))
  const found = books.where('dict', {typeId, ...place}).filter(entry => isSame(entry.codeName))
  const rank = (entry: RecordOf<'dict'>) => Number(entry.codeName === written) * 2 + Number(entry.flag > 0)
  return found.sort((a, b) => rank(b) - rank(a))
}

dict.rules = {
  work(entry, _lines, books, old) {
    const {typeId, codeName, parentCode, props} = entry
    if (old && old.typeId !== typeId) throw new Refusal('类型不能更改')
    if (joined.includes(typeId)) refuseComma(codeName)
    if (typeId === colorNumberType && parentCode && books.find('dict', idFrom(parentCode)).typeId !== colorCardType)
      throw new Refusal('色卡不存在')
    entry.codeValue = String(entry.id)
    entry.namepy = pinyin(codeName)
    entry.providerId = props?.providerId ? books.find('provider', idFrom(props.providerId)).id : null
    entry.vuzavadId = props?.vuzavadId ? books.find('processingFactory', idFrom(props.vuzavadId)).id : null
    entry.showOrder ??= lastPlace(books, typeId) + 1
    const {providerId} = entry
    const [other] = entriesNamed(books, typeId, codeName, {parentCode, providerId}).filter(({id}) => id !== entry.id)
    // Two that were there before stay as they are.
    if (other && old?.codeName !== codeName)
      throw new Refusal(`“${other.codeName}”已存在${other.flag > 0 ? '' : '但已停用，请启用它'}`, 'exists')
  },
}

const lastPlace = ({db, who}: Books, typeId: string): number =>
  db.get(sql`select ifnull(max(showOrder), 0) last from dict where factoryId = ${who.factoryId} and typeId = ${typeId}`)
    ?.last
