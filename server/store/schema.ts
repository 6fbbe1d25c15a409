import {type Db, name, sql} from './db'
import {labelStaff} from './labels'
import {
  carryAdvancesOver,
  carryClientsOver,
  carryHandOnsOver,
  carryLinksOver,
  carryPlansOver,
  carryPricesOver,
  carryPurchasesOver,
  carryReceiptsOver,
  carryWorkOver,
} from './olderFactories'
import {Refusal} from './refusal'
import {allTables, type Column, daysIn, isBillRef, ledger} from './tables'
import {views} from './views'

type Step =
  /** SQL, before the tables are as they are described now. An older database may not have this table yet. */
  | {of: string; sql: string}
  /** After that. */
  | ((db: Db) => void)

/** Changes that a description cannot express (renames, conversions). Add at the end; never change a done one. */
const steps: Step[] = [
  {
    of: 'style',
    sql: `alter table style add column label text not null default '';
      update style set label = ifnull(code, name);`,
  },
  {of: 'done', sql: "alter table done add column content text not null default ''"},
  carryPlansOver,
  carryPurchasesOver,
  {
    of: 'wageLine',
    sql: `alter table wageLine drop column total;
      update bundle set defectNum = ifnull(
        (select defectNum from bundleLog where bundleId = bundle.id and did = 3 order by id desc limit 1), 0);`,
  },
  {
    of: 'factory',
    sql: `alter table factory add column isExample integer not null default 0;
      update factory set isExample =
        exists (select 1 from staff where factoryId = factory.id and authPhone = '13800000002')`,
  },
  carryWorkOver,
  carryClientsOver,
  carryReceiptsOver,
  carryLinksOver,
  carryHandOnsOver,
  // An invitation had one link, which each new one made longer.
  {
    of: 'invitation',
    sql: `alter table invitation rename to invitation_before;
      create table invitation(
        token text primary key, factoryId integer not null, processorId integer not null, at text not null
      ) strict, without rowid;
      insert into invitation select * from invitation_before;
      drop table invitation_before;`,
  },
  db =>
    db.exec(`update producePlan set orderedTime = ifnull(
      (select max(createdDate) from planRecord where planId = producePlan.id and isWithdrawn is not 1), billTime)`),
  carryPricesOver,
  carryAdvancesOver,
  labelStaff,
  db => ledger.carryFlowsOver(db),
  // A plan that got its first fabric by a later record went on asking its style whether that is yarn.
  db =>
    db.exec(`update producePlan set productionType = ifnull(nullif(
        (select productionType from style where style.id = productId), 0), 1)
      where productionType = 0 and exists (select 1 from producePlan_fabrics where billId = producePlan.id)`),
  db => ledger.allotAnew(db),
  // It did what the last `followAll` below does anew: a year's bookings take seconds.
  () => {},
  db => ledger.carryPlacesOver(db),
  db =>
    db.exec(`update planRecord set followsPlan = 1
      where recordSeq = 1 or clientId is (select clientId from producePlan where producePlan.id = planId)`),
  // Any factory could be bound to the shops that are played for the example, and for good.
  db => db.exec('delete from shopLink where factoryId in (select id from factory where not isExample)'),
  () => {},
  // Pieces had counted as cut twice where they were mended, or cut and sewn by one factory, and bills came in another order.
  db => ledger.followAll(db),
]

const has = (db: Db, table: string) => !!db.get(sql`select 1 from sqlite_master where name = ${table}`)

/** Brings an empty or an older database to the present descriptions. */
export function migrate(db: Db) {
  db.transaction(() => {
    const isNew = !db.get(sql`select 1 from sqlite_master`)
    const done = db.get(sql`pragma user_version`)?.user_version as number
    if (done > steps.length)
      throw new Refusal('数据已由更新的版本打开过，这个旧版本不能再用它：请换回新版本，或恢复更新前的备份')
    const due = isNew ? [] : steps.slice(done)
    for (const step of due) if (typeof step === 'object' && has(db, step.of)) db.exec(step.sql)
    db.exec(systemTables)
    db.exec(ledger.tables)
    if (done < steps.length) db.exec(`pragma user_version = ${steps.length}`) // a full disk takes nothing
    for (const {table, all, own, lists} of allTables()) {
      addTable(db, table, all, 'factoryId integer not null')
      // One narrow index answers search, order and count. A second one that begins alike makes searches slow.
      const found = own.filter(field => field.search || field.order || field.type === 'ref')
      const first = found.find(field => field.type === 'time' && field.order)
      const indexed = [first, ...found.filter(field => field !== first)].flatMap(field => field?.name ?? [])
      addIndex(db, `${table}_find`, `"${table}"(factoryId, ${[...indexed, 'flag'].join(', ')})`)
      // Those of a month are counted by its days: see `countOf` in books.ts.
      for (const {name} of daysIn(own)) addIndex(db, `${table}_${name}`, `"${table}"("${name}", factoryId, flag)`)
      indexRefs(db, table, own.filter(isBillRef))
      for (const {table: lines, columns} of lists) {
        addTable(db, lines, columns, `billId integer not null references "${table}"(id)`)
        addIndex(db, `${lines}_billId`, `"${lines}"(billId)`)
        indexRefs(
          db,
          lines,
          columns.filter(column => column.need || column.search || isBillRef(column)),
        )
      }
    }
    db.exec(ledger.indexes)
    for (const [view, query] of Object.entries(views)) make(db, 'VIEW', view, `as ${query}`)
    for (const step of due) if (typeof step === 'function') step(db)
  })
}

const indexRefs = (db: Db, table: string, columns: Column[]) => {
  for (const {name: column, type} of columns)
    if (type === 'ref') addIndex(db, `${table}_${column}`, `"${table}"("${column}")`)
}

function addTable(db: Db, table: string, columns: Column[], owner: string) {
  const present = new Map(
    db.all(sql`select name, "notnull" must from pragma_table_info(${table})`).map(({name, must}) => [name, must === 1]),
  )
  const missing = columns.filter(({name}) => name !== 'id' && !present.has(name)).map(definition)
  for (const column of columns)
    if (present.get(column.name) && !isFilled(column))
      db.exec(`alter table "${table}" alter column "${column.name}" drop not null`)
  if (!present.size)
    db.exec(`create table "${table}"(${['id integer primary key', owner, ...missing].join(', ')}) strict`)
  else for (const column of missing) db.exec(`alter table "${table}" add column ${column}`)
}

const isFilled = ({need, amount, computed, type}: Column) =>
  !!(need || amount || (computed && type !== 'ref' && type !== 'json'))

function definition(column: Column) {
  const isText = !['number', 'code', 'ref'].includes(column.type)
  const filled = isFilled(column) ? ` not null default ${isText ? "''" : 0}` : ''
  return `${name(column.name).text} ${isText ? 'text' : 'integer'}${filled}`
}

const addIndex = (db: Db, index: string, on: string) => make(db, 'INDEX', index, `on ${on}`)

/** Replaces an index or a view only if it isn't what is wanted already. */
function make(db: Db, type: 'INDEX' | 'VIEW', thing: string, what: string) {
  const wanted = `CREATE ${type} "${thing}" ${what}`
  const present = db.get(sql`select sql from sqlite_master where name = ${thing}`)
  if (present?.sql === wanted) return
  db.exec(`drop ${type} if exists "${thing}"; ${wanted}`)
}

const systemTables = `
  create table if not exists last_id(id integer not null) strict;
  insert into last_id select 1000 where not exists(select 1 from last_id);
  create table if not exists last_number(
    factoryId integer, prefix text, number integer not null, primary key(factoryId, prefix)) strict, without rowid;
  create table if not exists done(
    userId integer, operation text, hashKey text, answer text not null, at text not null, content text not null,
    primary key(userId, operation, hashKey)) strict, without rowid;
  create table if not exists bill(
    id integer primary key, factoryId integer not null, type integer not null, kind text not null,
    billNo text not null, partnerBillNo text, billTime text not null, flag integer not null, ver integer not null) strict;
  create index if not exists bill_time on bill(factoryId, billTime);
  create table if not exists factory(
    id integer primary key, epid text not null unique, unitId text not null, uniCode text not null,
    partialCode text not null, tenantName text not null, headImgId text, isExample integer not null default 0) strict;
  create table if not exists met_right(code text primary key) strict, without rowid;
  create table if not exists password(userId integer primary key, secret text not null) strict;
  create table if not exists session(
    id text primary key, userId integer not null, factoryId integer not null, at text not null) strict, without rowid;
  create table if not exists device(
    cid text primary key, userId integer not null, facts text not null, at text not null) strict, without rowid;
  create table if not exists invitation(
    token text primary key, factoryId integer not null, processorId integer not null, at text not null
  ) strict, without rowid;
  create table if not exists document(
    token text primary key, factoryId integer not null, content text not null, at text not null,
    unique(factoryId, content)) strict, without rowid;
  create table if not exists file(
    id text primary key, factoryId integer not null, name text not null, type text not null, at text not null
  ) strict, without rowid;`
