/** Moves are only added; their sums are kept by triggers and written by nobody else. */
const ledger = (moves: string, totals: string, keys: Record<string, 'integer' | 'text'>, amount: string) => {
  const names = Object.keys(keys)
  const columns = Object.entries(keys).map(([key, type]) => `${key} ${type} not null`)
  return `
  create table if not exists ${moves}(
    id integer primary key, billId integer not null, billType integer not null, time text not null,
    day text not null generated always as (substr(time, 1, 10)) virtual,
    ${columns.join(', ')}, ${amount} integer not null, at text not null) strict;
  create index if not exists ${moves}_bill on ${moves}(billId);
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

const integer = 'integer'
const text = 'text'

export const stockKeys = {
  factoryId: integer,
  matId: integer,
  spec1: integer,
  spec2: integer,
  batchNo: text,
  holder: integer,
  quality: integer,
  matType: integer,
} as const

export const moneyKeys = {factoryId: integer, owner: integer, account: text, forBill: integer} as const

export const ledgerTables = `
  ${ledger('stock_move', 'stock', stockKeys, 'num')}
  create index if not exists stock_move_time on stock_move(matId, time);
  create index if not exists stock_holder on stock(holder, matType);
  ${ledger('money_move', 'balance', moneyKeys, 'cents')}
  create index if not exists money_move_time on money_move(owner, time);
  create index if not exists balance_bill on balance(forBill);`
