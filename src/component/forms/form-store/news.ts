import {grouped} from '@/core/grouped'
import {byId, type KeyOf, pairs} from '@/core/merged'
import {textOf} from '@/core/textOf'
import {type FormItem, GoodsFormItemType} from './formItem'

const nothing = '空'

/** What a row's value says, in a message. */
function wordsFor({type, value, paramValue, quickChooseData}: FormItem): string {
  if (type === GoodsFormItemType.switch) return paramValue ? '是' : '否'
  const option = quickChooseData?.find(({id}) => id === paramValue)
  if (option) return option.title
  if (Array.isArray(value)) return value.length ? `${value.length}张` : nothing
  return typeof value === 'object' ? '' : String(value ?? '') || nothing
}

/** What others have changed. Where the user has changed it, too, his next save undoes theirs. */
export type News = {told: string; isClash?: boolean}

/** What others have made of one thing; where the user has changed it, too, also what he made. */
function changeOf(old: string, now: string, own: string): News {
  const isClash = own !== old && own !== now
  return {told: `${old} → ${now}${isClash ? `（您改为：${own}）` : ''}`, isClash}
}

/** A line of a form, or a whole grid without a name: by their titles what it says. `of` is what tells it from others. */
export type Said = {of?: object; name?: string; says: Record<string, unknown>}

type Change = News & {name?: string; title?: string}

const most = 3

/** One price for all colours of a material is one piece of news. */
function toldTogether(changes: Change[]): News[] {
  const alike = grouped(changes, ({title, told}) => `${title}：${told}`)
  return [...alike.values()].flatMap(([first, ...others]) => {
    if (!first) return []
    const {name: material = '', title, told, isClash} = first
    // Of the others their colour is enough.
    const head = material.slice(0, material.indexOf(' ') + 1)
    const more = others.map(({name = ''}) => (name.startsWith(head) ? name.slice(head.length) : name))
    const names = [material, ...more].filter(Boolean)
    const where = names.slice(0, most).join('、') + (names.length > most ? `等${names.length}条` : '')
    return {told: `${[where, title].filter(Boolean).join(' ')}：${told}`, isClash}
  })
}

/** What others have made of a form's lines since `before`; where the user has changed the same, also what he made. */
export function newsOfLines(before: Said[], theirs: Said[], mine: Said[], lineKeys: readonly KeyOf[] = byId): News[] {
  const keys: KeyOf[] = [
    ...lineKeys.map(
      (keyOf): KeyOf =>
        ({of}) =>
          of && keyOf(of),
    ),
    ({name}) => name || 'all',
  ]
  const [was, own, left] = [pairs(before, theirs, keys), pairs(mine, theirs, keys), pairs(theirs, before, keys)]
  const wordsOf = (line: Said, title: string) => String(line.says[title] ?? '') || nothing
  const changed = theirs.flatMap((line): Change[] => {
    const [old, kept] = [was.get(line), own.get(line)]
    const {name} = line
    if (!old && !kept) return [{name, told: '新增'}]
    return Object.keys({...old?.says, ...line.says}).flatMap(title => {
      const from = old ? wordsOf(old, title) : nothing
      const [now, typed] = [wordsOf(line, title), kept ? wordsOf(kept, title) : '已删除']
      return from === now || typed === now ? [] : {name, title, ...changeOf(from, now, typed)}
    })
  })
  const ownOf = pairs(mine, before, keys)
  const removed = before.flatMap((line): Change[] => {
    const kept = ownOf.get(line)
    if (left.has(line) || !kept) return []
    const isClash = textOf(kept.says) !== textOf(line.says)
    return [{name: line.name, told: isClash ? '已删除（您改过，还留着）' : '已删除', isClash}]
  })
  return toldTogether([...changed, ...removed])
}

/** What others have made of a form's rows since `before`; where the user has changed the same row, also what he made. */
export function newsOf(before: readonly FormItem[], theirs: readonly FormItem[], mine: readonly FormItem[]): News[] {
  return theirs.flatMap((row): News[] => {
    if (row.hidden) return []
    const rowIn = (rows: readonly FormItem[]) => rows.find(({key}) => key === row.key) ?? row
    const versions = [rowIn(before), row, rowIn(mine)] as const
    const [old, now, own] = versions.map(wordsFor)
    const {told, isClash} = changeOf(old, now, row.type === GoodsFormItemType.text ? old : own)
    const value = old === now ? [] : [{told: `${row.title || '图片'}：${told}`, isClash}]
    const [was, is, typed] = versions.map(version => row.said?.(version) ?? [])
    return [...value, ...newsOfLines(was, is, typed)]
  })
}

const mostTold = 5

/** The first few, before all those that the user has changed, too. */
export function told(what: string, news: News[], then: string) {
  const clashes = news.filter(({isClash}) => isClash)
  const all = [...clashes, ...news.filter(({isClash}) => !isClash)].map(({told}) => told)
  const yours = clashes.length > mostTold ? `，其中${clashes.length}处您也改了` : ''
  const more = all.length > mostTold ? [`等${all.length}处改动${yours}`] : []
  return [what, ...all.slice(0, mostTold), ...more, then].join('\n')
}

/** What somebody else has done since the form was opened, and what has changed by it; nothing where nothing has. */
export const toldNews = (what: string, news: (News | string)[]) =>
  news.length
    ? told(
        what,
        news.map(one => (typeof one === 'string' ? {told: one} : one)),
        '您填写的内容还在，请核对后再保存',
      )
    : undefined
