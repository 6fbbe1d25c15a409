import {randomUUID} from 'node:crypto'
import {sharedDays} from './docs/document'
import * as kinds from './kinds'
import {allotAnew} from './ledger/allotment'
import {carryFlowsOver, followAll} from './ledger/olderFlows'
import {post} from './ledger/post'
import {carryPlacesOver} from './ledger/raises'
import {flowIndexes, ledgerTables} from './ledger/tables'
import type {Notices} from './outside/notices'
import {Outbox} from './outside/outbox'
import {Phones} from './outside/phones'
import {Codes} from './people/codes'
import {grantNewRights} from './people/newRights'
import {serverOf} from './people/sessions'
import {Printers} from './played/printers/printers'
import type {House} from './request/operation'
import {furnish} from './seed/newFactory'
import {Books} from './store/books'
import {Db, sql} from './store/db'
import {migrate} from './store/schema'
import {keep} from './store/tables'
import {newId} from './store/write'
import {now} from './time'

export const ownerMobile = '13800000001'

keep(kinds, {
  tables: ledgerTables,
  indexes: flowIndexes,
  carryFlowsOver,
  followAll,
  allotAnew,
  carryPlacesOver,
  post,
})

type Opening = {
  /** Where one-time codes are shown. */
  print?: (line: string) => void
  notices?: () => Notices
  /** Enters what the factory of an empty database begins with: its first warehouses, or all of the example. */
  fill?: (house: House) => void
  /** With which the owner of a new one signs in. */
  mobile?: string
}

/** The database in this file, brought up to date, with a factory and its owner in it. */
export function openHouse(file: string, {print, notices = () => ({}), fill, mobile}: Opening = {}): House {
  const db = new Db(file)
  migrate(db)
  forgetOld(db)
  db.transaction(() => grantNewRights(db))
  const outbox = new Outbox(print, db)
  const printers = new Printers(outbox, process.env.EXPO_PUBLIC_PRINTER_PASSWORD)
  const house = {db, outbox, printers, phones: new Phones(db), codes: new Codes(), notices, isExample: false}
  if (!db.get(sql`select 1 from factory`))
    db.transaction(() => {
      foundFactory(house, mobile)
      fill?.(house)
    })
  house.isExample = !!db.get(sql`select 1 from factory where isExample`)
  return house
}

/** What nobody asks for any more, and the answers to repeated requests. */
export const forgetOld = (db: Db) =>
  db.exec(`delete from done where at < '${now(-30)}'; delete from session where at < '${now(-30)}';
    delete from document where at < '${now(-sharedDays)}'; delete from invitation where at < '${now(-sharedDays)}'`)

/** Answers its id. One server may hold several. */
export function foundFactory(house: House, mobile = ownerMobile): number {
  const {db} = house
  const factoryId = newId(db)
  db.run(sql`insert into factory(id, epid, unitId, uniCode, partialCode, tenantName)
    values(${factoryId}, ${randomUUID()}, ${String(newId(db))}, ${`HF${factoryId}`}, ${String(factoryId)}, '我的制衣厂')`)
  furnish(new Books(house, serverOf(factoryId)), mobile)
  return factoryId
}
