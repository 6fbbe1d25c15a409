import type {SQLInputValue} from 'node:sqlite'
import {Refusal} from './refusal'

/** A piece of SQL with its values. Only sql`…` makes one, so text from a request can never become SQL. */
export class Sql {
  constructor(
    public text: string,
    public values: SQLInputValue[],
  ) {}
}

export function sql(texts: TemplateStringsArray, ...parts: (Sql | SQLInputValue)[]): Sql {
  let text = texts[0] ?? ''
  const values: SQLInputValue[] = []
  parts.forEach((part, i) => {
    text += (part instanceof Sql ? part.text : '?') + texts[i + 1]
    if (part instanceof Sql) values.push(...part.values)
    else values.push(part)
  })
  return new Sql(text, values)
}

export const join = (parts: Sql[], by: string) =>
  new Sql(
    parts.map(part => part.text).join(by),
    parts.flatMap(part => part.values),
  )

/** A table or column of our own descriptions. */
export function name(word: string) {
  if (!/^[a-zA-Z_]\w*$/.test(word)) throw new Error(`bad name ${word}`)
  return new Sql(`"${word}"`, [])
}

/** Any number of values as one, so that one statement serves them all. */
export const anyOf = (values: Iterable<unknown>) =>
  sql`in (select value from json_each(${JSON.stringify([...values])}))`

/** Of few values, as states are, SQLite compares each, which takes half the time. */
export const oneOf = (values: SQLInputValue[]) =>
  values.length > 4
    ? anyOf(values)
    : sql`in (${join(
        values.map(value => sql`${value}`),
        ', ',
      )})`

/** A text anywhere in a column; the text's own % and _ stand for themselves. */
export function contains(text: string) {
  if (text.length > 1000) throw new Refusal('搜索的内容过长')
  return sql`like ${`%${text.replace(/[\\%_]/g, '\\$&')}%`} escape '\\'`
}
