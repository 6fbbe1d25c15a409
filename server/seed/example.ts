import type {ApiKey} from '@/core/api/operations'
import type {DictCodes} from '@/core/enums'
import {operations} from '../ops'
import {serverOf} from '../people/sessions'
import {perform} from '../request/api'
import type {House} from '../request/operation'
import {Books} from '../store/books'
import {name, type Row, sql} from '../store/db'
import type {Table} from '../store/kind'
import {sentBy} from '../store/sent'
import {infoOf} from '../store/tables'

/** Enters the example factory as its owner would: by the server's own operations, with all their checks. */
export class Example {
  private owner
  /** For what comes from elsewhere, so that no operation enters it. */
  readonly books

  constructor(readonly house: House) {
    const owner = house.db.get(sql`select id, factoryId from staff order by id`) as {id: number; factoryId: number}
    this.owner = serverOf(owner.factoryId, owner.id)
    this.books = new Books(house, this.owner)
  }

  ask = (apiKey: ApiKey, fields: Row = {}): any => {
    const operation = operations[apiKey]
    if (!operation || 'open' in operation) throw new Error(`no operation ${apiKey} to enter examples by`)
    return perform(this.house, apiKey, operation, sentBy(fields), this.owner)
  }

  /** Saves what would stand in `jsonParam`, and answers the new record's id. */
  save = (apiKey: ApiKey, jsonParam: Row): number => this.ask(apiKey, {jsonParam}).id

  /** The id of a record that was entered before, by its name. */
  id = (table: Table, caption: string): number => {
    const found = this.house.db.get(
      sql`select id from ${name(table)} where ${name(infoOf(table).caption)} = ${caption}`,
    )
    if (!found) throw new Error(`the example has no ${table} "${caption}"`)
    return found.id
  }

  /** The same for an entry of a dictionary, which may have its name in several. */
  entry = (typeId: DictCodes, codeName: string): number => {
    const found = this.house.db.get(sql`select id from dict where typeId = ${typeId} and codeName = ${codeName}`)
    if (!found) throw new Error(`the example has no entry "${codeName}" of type ${typeId}`)
    return found.id
  }
}
