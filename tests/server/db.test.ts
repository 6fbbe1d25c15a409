import {mkdtempSync, rmSync} from 'node:fs'
import {tmpdir} from 'node:os'
import {expect, test} from 'vitest'
import {Db, sql} from '../../server/store/db'

test('who only reads never waits for another program, and who changes something sees its changes first', () => {
  const folder = mkdtempSync(`${tmpdir()}/db-`)
  const [mine, other] = [new Db(`${folder}/data.db`), new Db(`${folder}/data.db`)]
  const sum = (db: Db) => db.get(sql`select sum(n) sum from number`)?.sum
  mine.exec('create table number(n integer) strict; insert into number values(1)')

  other.exec('begin immediate; insert into number values(2)')
  const begun = Date.now()
  expect(mine.transaction(() => sum(mine))).toBe(1)
  expect(Date.now() - begun).toBeLessThan(1000)
  other.exec('commit')

  let tries = 0
  mine.transaction(() => {
    const read = sum(mine)
    if (!tries++) other.exec('insert into number values(4)')
    mine.run(sql`insert into number values(${read})`)
  })
  expect([tries, sum(other)]).toEqual([2, 14])

  mine.close()
  other.close()
  rmSync(folder, {recursive: true})
})
