/*
 * Generates the SQLite schema of three ledgers from plain descriptions and reads single sums back.
 * Each description names two tables, their shared key columns and one integer amount. An insert
 * into the moves table fires a trigger that adds the amount to the row with the same keys in the
 * totals table, within the same transaction. `sumOf` then looks up that one row and needn't add up
 * moves.
 */
import {type Db, join, name, type Row, sql} from '../store/db'
import {invoiceTables} from './settlement'

type Keys = Record<string, 'integer' | 'text'>
const integer = 'integer'
const text = 'text'

/** `moves` only grows; `totals` has its sums. Without its own value a key is 0 or ''. */
export type Ledger = {
  moves: string
  totals: string
  /**
   * The order matters: it is the column order of both tables and of the totals' primary key.
   */
  keys: Keys
  /**
   * A column of both tables. They are strict, so a fraction such as 1.5 is refused.
   */
  amount: string
  /** Steps that no bill books itself: they follow from others (`storedSteps.ts`). */
  following?: readonly string[]
}

export const following = ['begun', 'again', 'loose', 'kept'] as const

const stock = {
  moves: 'stock_move',
  totals: 'stock',
  keys: {
    factoryId: integer,
    matId: integer,
    spec1: integer,
    spec2: integer,
    batchNo: text,
    holder: integer,
    quality: integer,
    matType: integer,
  },
  amount: 'num',
} satisfies Ledger

/**
 * `forBill` is part of the key, so an owner's balance is spread over one row per bill and has to
 * be added up across them.
 */
const money = {
  moves: 'money_move',
  totals: 'balance',
  keys: {factoryId: integer, owner: integer, account: text, forBill: integer},
  amount: 'cents',
} satisfies Ledger

const progress = {
  moves: 'progress_move',
  totals: 'progress',
  keys: {
    forBill: integer,
    step: text,
    part: integer,
    spec1: integer,
    spec2: integer,
    holder: integer,
    quality: integer,
    factoryId: integer,
  },
  amount: 'num',
  following,
} satisfies Ledger

export const ledgers = {stock, money, progress}

/** Moves are only added; their sums are kept by triggers and written by nobody else. */
const tablesOf = ({moves, totals, keys, amount}: Ledger) => {
  const names = Object.keys(keys)
  const columns = Object.entries(keys).map(([key, type]) => `${key} ${type} not null`)
  // `if not exists` leaves existing tables and triggers as they are, so a changed key or amount
  // doesn't reach an old database from here. The trigger's insert names no columns: its values
  // must keep the order of `columns`, amount last. Moves of 5 and then -2 with equal keys leave
  // one totals row of 3; a sum of 0 keeps its row too.
  return `
  create table if not exists ${moves}(
    id integer primary key, billId integer not null, billType integer not null, time text not null,
    day text not null generated always as (substr(time, 1, 10)) virtual,
    ${columns.join(', ')}, ${amount} integer not null, at text not null) strict;
  create index if not exists ${moves}_bill on ${moves}(billId);
  create index if not exists ${moves}_type on ${moves}(factoryId, billType, time);
  create table if not exists ${totals}(
    ${columns.join(', ')}, ${amount} integer not null,
    primary key(${names.join(', ')})) strict, without rowid;
  create trigger if not exists ${moves}_add after insert on ${moves} begin
    insert into ${totals} values(${names.map(key => `new.${key}`).join(', ')}, new.${amount})
    on conflict do update set ${amount} = ${amount} + excluded.${amount};
  end;
  create trigger if not exists ${moves}_update before update on ${moves} begin
    select raise(abort, 'a ledger only grows');
  end;
  create trigger if not exists ${moves}_delete before delete on ${moves} begin
    select raise(abort, 'a ledger only grows');
  end;`
}

/**
 * `change` must bring a value for every key, since none is filled in here. Keys without a row yet
 * give 0.
 */
export const sumOf = (db: Db, {totals, keys, amount}: Ledger, change: Row): number => {
  const same = Object.keys(keys).map(key => sql`${name(key)} = ${change[key]}`)
  return db.get(sql`select ${name(amount)} sum from ${name(totals)} where ${join(same, ' and ')}`)?.sum ?? 0
}

/**
 * Each index comes after the table that it needs. The one for 'issued' holds only those rows, so
 * it serves only queries that ask for that step.
 */
export const ledgerTables = `
  ${tablesOf(stock)}
  create index if not exists stock_move_time on stock_move(matId, time);
  create index if not exists stock_holder on stock(holder, matType);
  ${tablesOf(money)}
  create index if not exists money_move_time on money_move(owner, time);
  create index if not exists money_move_for on money_move(forBill, owner);
  create index if not exists balance_bill on balance(forBill);
  ${invoiceTables}
  ${tablesOf(progress)}
  create index if not exists progress_move_for on progress_move(forBill, time);
  drop index if exists progress_move_raised;
  drop index if exists progress_move_made;
  drop index if exists progress_move_pieces;
  create index if not exists progress_move_plan on progress_move(forBill);
  create index if not exists progress_move_issued on progress_move(forBill) where step = 'issued';
  create index if not exists progress_holder on progress(holder, step);`

/** What bundles say of a plan's pieces is read from these alone. */
export const flowIndexes = `
  create index if not exists bundle_flow on bundle(producePlanId, spec1Id, spec2Id, flag, produceFlag, currentProcessId,
    num, defectNum, shownProcessId, shownFlag);
  drop index if exists bundleLog_flow;
  create index if not exists bundleLog_steps on bundleLog(producePlanId, did, flag, spec1Id, spec2Id, processId, begun,
    qualityNum, defectNum);
  create index if not exists wageLine_step on wageLine(stepId);`
