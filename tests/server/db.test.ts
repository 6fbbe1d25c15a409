/*
 * Sets two connections on one database file against each other, so that the second shows what the
 * first has really written. Each test makes its own temporary folder and tables, and closes both
 * connections before it removes the folder. Between them the tests cover transactions that are run
 * again, writes grouped by `together` and awaited through `saved`, values kept by `recall`, and
 * saves that queue for a `turn`.
 */
import {mkdtempSync, rmSync} from 'node:fs'
import {tmpdir} from 'node:os'
import {expect, test} from 'vitest'
import {Db, sql} from '../../server/store/db'

test('who only reads never waits for another program, and who changes something sees its changes first', () => {
  const folder = mkdtempSync(`${tmpdir()}/db-`)
  const [mine, other] = [new Db(`${folder}/data.db`), new Db(`${folder}/data.db`)]
  const sum = (db: Db) => db.get(sql`select sum(n) sum from number`)?.sum
  mine.exec('create table number(n integer) strict; insert into number values(1)')

  // The other connection now holds the write lock with a row not yet committed. The read must come
  // back with 1, neither waiting nor counting the 2.
  other.exec('begin immediate; insert into number values(2)')
  expect(mine.transaction(() => sum(mine))).toBe(1)
  other.exec('commit')

  let tries = 0
  mine.transaction(() => {
    const read = sum(mine)
    // Only the first run lets the other write in between. That run has read 1 + 2 = 3, which is
    // stale once the 4 is in, so the callback must run again, read 7 and insert 7: 1 + 2 + 4 + 7 =
    // 14. Callbacks given to `transaction` may therefore run more than once.
    if (!tries++) other.exec('insert into number values(4)')
    mine.run(sql`insert into number values(${read})`)
  })
  expect([tries, sum(other)]).toEqual([2, 14])

  mine.close()
  other.close()
  rmSync(folder, {recursive: true})
})

test('what is done together is on the disk when it is answered, and who is refused takes nobody else with him', async () => {
  const folder = mkdtempSync(`${tmpdir()}/db-`)
  const [mine, other] = [new Db(`${folder}/data.db`), new Db(`${folder}/data.db`)]
  const numbers = (db: Db) => db.all(sql`select n from number order by n`).map(({n}) => n)
  const add = (n: number) => mine.run(sql`insert into number values(${n})`)
  mine.exec('create table number(n integer unique) strict')

  mine.together(() => add(1))
  const refused = () => {
    add(2)
    throw new Error('refused')
  }
  expect(() => mine.together(refused)).toThrow('refused')
  mine.together(() => mine.transaction(() => add(3)))
  // Before the await, `mine` sees its own rows 1 and 3 while the other connection sees none. The 2
  // is gone although it was added before the throw.
  expect([numbers(mine), numbers(other)]).toEqual([[1, 3], []])
  await mine.saved
  expect([numbers(other), mine.saved]).toEqual([[1, 3], undefined])

  // Whoever doesn't wait for it finds it on the disk at once, with all that came before.
  mine.together(() => add(4))
  mine.transaction(() => add(5))
  mine.together(() => add(6))
  add(7)
  expect(numbers(other)).toEqual([1, 3, 4, 5, 6, 7])

  mine.close()
  other.close()
  rmSync(folder, {recursive: true})
})

test('what is recalled is read anew once anybody has written to where it came from', () => {
  const folder = mkdtempSync(`${tmpdir()}/db-`)
  const [mine, other] = [new Db(`${folder}/data.db`), new Db(`${folder}/data.db`)]
  // The view and the trigger hide where a value comes from: `roles` reads `role`, and an insert
  // into `log` writes to `role`. Both must still be noticed.
  mine.exec(`create table role(name text, note text) strict; create table other(n integer) strict; create table log(name text) strict;
    create view roles as select name from role;
    create trigger log_add after insert on log begin insert into role(name) values(new.name); end`)
  let reads = 0
  const roles = () =>
    mine.recall('roles', () => {
      reads++
      // The alias `other` is also the name of a table, yet writing to that table must not cause a
      // new read.
      return mine.get(sql`select group_concat(name, '') names from roles other`)?.names
    })
  // The last number is the total of reads so far. It stays at 4 when only `note` changes, as the
  // view doesn't show that column.
  const steps: [write: () => unknown, names: string | null, reads: number][] = [
    [() => {}, null, 1],
    [() => mine.run(sql`insert into other values(1)`), null, 1],
    [() => mine.run(sql`insert into role(name) values('a')`), 'a', 2],
    [() => mine.run(sql`insert into log values('b')`), 'ab', 3],
    [() => other.run(sql`insert into role(name) values('c')`), 'abc', 4],
    [() => mine.run(sql`update role set note = 'd'`), 'abc', 4],
    [() => mine.run(sql`update role set name = upper(name)`), 'ABC', 5],
  ]
  for (const [write, names, times] of steps) {
    write()
    // The elements are evaluated from left to right, so `reads` is taken after both calls, and the
    // second call must not have added to it.
    expect([roles(), roles(), reads]).toEqual([names, names, times])
  }
  expect(() =>
    mine.transaction(() => {
      mine.run(sql`delete from role`)
      expect(roles()).toBe(null)
      throw new Error('refused')
    }),
  ).toThrow('refused')
  expect(roles()).toBe('ABC')

  // A key may hold megabytes of ids.
  const reread = () => mine.recall('x'.repeat(50_000), () => ++reads)
  // Both calls must run the callback: a kept value would make the two numbers equal.
  expect(reread()).toBeLessThan(reread())

  mine.close()
  other.close()
  rmSync(folder, {recursive: true})
})

test('saves take turns with all others that the server hears, and are still written together', async () => {
  const folder = mkdtempSync(`${tmpdir()}/db-`)
  const [mine, other] = [new Db(`${folder}/data.db`), new Db(`${folder}/data.db`)]
  mine.exec('create table number(n integer) strict')
  const written = () => other.get(sql`select count(*) n from number`)?.n
  let rounds = 0
  // Puts itself back in the queue each time, so `rounds` counts the passes of the event loop, in
  // which other requests would be heard.
  const hear = () => {
    rounds++
    hearing = setImmediate(hear)
  }
  let hearing = setImmediate(hear)
  /** After how many rounds of the server each was done, and how many were written by then. */
  async function saveThree() {
    const [start, before] = [rounds, written()]
    const save = async () => {
      await mine.turn()
      mine.together(() => mine.run(sql`insert into number values(1)`))
      // Taken before `saved` is awaited, so the other connection should still count no new rows.
      // Three saves begun together should give [1, 0], [2, 0] and [3, 0]: one a round, none on the
      // disk yet.
      const done = [rounds - start, written() - before]
      await mine.saved
      return done
    }
    const done = await Promise.all([save(), save(), save()])
    expect(written()).toBe(before + 3)
    return done
  }
  // On a busy machine one may come too late for the others.
  await expect.poll(saveThree, {timeout: 20_000}).toEqual([1, 2, 3].map(round => [round, 0]))
  clearImmediate(hearing)
  mine.close()
  other.close()
  rmSync(folder, {recursive: true})
})
