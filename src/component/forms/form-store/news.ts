import {textOf} from '@/core/textOf'
import {type FormItem, GoodsFormItemType} from './formItem'

/** What a row's value says, in a message. */
function wordsFor({type, value, paramValue, quickChooseData}: FormItem): string {
  if (type === GoodsFormItemType.switch) return paramValue ? '是' : '否'
  const option = quickChooseData?.find(({id}) => id === paramValue)
  if (option) return option.title
  if (Array.isArray(value)) return value.length ? `${value.length}张` : '空'
  return typeof value === 'object' ? '' : String(value ?? '') || '空'
}

type Change = {title: string; old: string; now: string; own: string}

/** What others have made of one thing; where the user has changed it, too, also what he made. */
export const changeOf = ({title, old, now, own}: Change) =>
  `${title}：${old} → ${now}${own === old || own === now ? '' : `（您改为：${own}）`}`

/** A colour that was added has no lines yet: nobody has changed them. */
const withLines = (lists: unknown) =>
  Array.isArray(lists) ? lists.filter(list => !Array.isArray(list) || list.length) : lists

/** What others have made of a form's rows since `before`; where the user has changed the same row, also what he made. */
export function newsOf(before: readonly FormItem[], theirs: readonly FormItem[], mine: readonly FormItem[]): string[] {
  return theirs.flatMap(row => {
    const wordsIn = (rows: readonly FormItem[]) => wordsFor(rows.find(({key}) => key === row.key) ?? row)
    const [old, now, own] = [wordsIn(before), wordsFor(row), wordsIn(mine)]
    if (row.hidden) return []
    if (old !== now) return changeOf({title: row.title || '图片', old, now, own})
    const linesOf = ({addtionValue, paramSubValue}: FormItem) => textOf([withLines(addtionValue), paramSubValue])
    const linesIn = (rows: readonly FormItem[]) => linesOf(rows.find(({key}) => key === row.key) ?? row)
    const [linesBefore, linesNow] = [linesIn(before), linesOf(row)]
    return linesBefore === linesNow
      ? []
      : `${row.title}有改动${linesIn(mine) === linesBefore ? '' : '（您也改了，请核对）'}`
  })
}

/** What somebody else has done since the form was opened, and what has changed by it; nothing where nothing has. */
export const toldNews = (what: string, news: string[]) => (news.length ? lines(what, news).join('\n') : undefined)

const lines = (what: string, news: string[]) => [
  what,
  ...news.slice(0, 5),
  ...(news.length > 5 ? [`等${news.length}条明细`] : []),
  '您填写的内容还在，请核对后再保存',
]
