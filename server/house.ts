import {randomUUID} from 'node:crypto'
import {sharedDays} from './docs/document'
import * as kinds from './kinds'
import {allotAnew} from './ledger/allotment'
import {carryFlowsOver, followAll} from './ledger/olderFlows'
import {post} from './ledger/post'
import {carryPlacesOver} from './ledger/raises'
import {flowIndexes, ledgerTables} from './ledger/tables'
import {Outbox} from './outside/outbox'
import {Phones} from './outside/phones'
import {Codes} from './people/codes'
import {grantNewRights} from './people/newRights'
import {serverOf} from './people/sessions'
import {Printers} from './played/printers/printers'
import type {House} from './request/operation'
import {furnish} from './seed/newFactory'
import {Books} from './store/books'
import {takeUpCopy} from './store/copies'
import {Db, name, sql} from './store/db'
import {Refusal} from './store/refusal'
import {migrate} from './store/schema'
import {allTables, keep} from './store/tables'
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
  /** Enters what the factory of an empty database begins with: its first warehouses, or all of the example. */
  fill?: (house: House) => void
  /** With which the owner of a new one signs in. */
  mobile?: string
  /** Whether there must be a factory in it already. */
  isOld?: boolean
}

export const noFactory =
  '目录里没有工厂的数据。磁盘没有连接，或目录写错了？要新建一个工厂，请加上 SEED=0 OWNER=厂长的手机号'

/** The database in this file, brought up to date, with a factory and its owner in it. */
export function openHouse(file: string, {print, fill, mobile, isOld}: Opening = {}): House {
  const db = new Db(file)
  migrate(db)
  db.transaction(() => {
    grantNewRights(db)
    takeUpCopy(db)
  })
  const outbox = new Outbox(print, db)
  const printers = new Printers(outbox, process.env.EXPO_PUBLIC_PRINTER_PASSWORD)
  const house = {
    db,
    outbox,
    printers,
    phones: new Phones(db),
    codes: new Codes(),
    notices: () => ({}),
    isExample: false,
    plays: false,
  }
  if (!db.get(sql`select 1 from factory`)) {
    if (isOld) throw new Refusal(noFactory)
    db.transaction(() => {
      foundFactory(house, mobile)
      fill?.(house)
    })
  }
  house.isExample = house.plays = !!db.get(sql`select 1 from factory where isExample`)
  return house
}

/**
 * What nobody asks for any more, the answers to repeated requests, and who hasn't used the app for a month. Only days on
 * which a bill was entered count: with a wrong clock many would seem to have passed at once, and so it is one.
 */
export function forgetOld(db: Db) {
  const [monthAgo, linksEnd] = [30, sharedDays].map(
    days =>
      db.get(sql`select distinct '20' || substr(prefix, -6, 2) || '-' || substr(prefix, -4, 2) || '-' || substr(prefix, -2)
        day from last_number order by day desc limit 1 offset ${days}`)?.day ?? '',
  )
  db.exec(`delete from done where at < '${monthAgo}'; delete from session where at < '${monthAgo}';
    delete from document where at < '${linksEnd}'; delete from invitation where at < '${linksEnd}'`)
}

/** Bills would get a wrong day. The newest record has the highest id, whatever the clock said before. */
export function clockTrouble(db: Db): string | undefined {
  const newest = allTables().flatMap(
    ({table}) => db.get(sql`select id, createdDate at from ${name(table)} order by id desc limit 1`) ?? [],
  )
  const last = newest.reduce((last, record) => (record.id > last.id ? record : last), {id: 0, at: now()}).at
  if (last > now()) return `服务器的时间是${now()}，比最后一次录入（${last}）还早：请校准时间，否则单据会记错日期`
  if (last < now(-31))
    return `服务器的时间是${now()}，最后一次录入是在${last}：如果时间不对，请校准，否则单据会记错日期`
}

/** Answers its id. One server may hold several. */
export function foundFactory(house: House, mobile = ownerMobile): number {
  const {db} = house
  const factoryId = newId(db)
  db.run(sql`insert into factory(id, epid, unitId, uniCode, partialCode, tenantName)
    values(${factoryId}, ${randomUUID()}, ${String(newId(db))}, ${`HF${factoryId}`}, ${String(factoryId)}, '我的制衣厂')`)
  furnish(new Books(house, serverOf(factoryId)), mobile)
  return factoryId
}
