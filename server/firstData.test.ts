import { mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, it, vi } from 'vitest'
import { after, every, letTimePass, startClock, stopClock } from './cast/clock.ts'
import { castId } from './cast/cast.ts'
import { everyone } from './cast/people.ts'
import { prepareDatabase } from './firstData.ts'
import { openDatabase, row, run } from './ground/database.ts'
import { hashQuickly } from './account/passwords.ts'
import { schema } from './subsystems.ts'

const folder = mkdtempSync(join(tmpdir(), 'first-data-'))
afterAll(() => rmSync(folder, { recursive: true }))
hashQuickly()

async function start(tables = schema()) {
  openDatabase(join(folder, 'server.db'), tables)
  await prepareDatabase()
}

const counts = () =>
  row<
    Record<string, number>
  >`SELECT (SELECT count(*) FROM members) AS members, (SELECT count(*) FROM goals) AS goals,
    (SELECT count(*) FROM thoughts) AS thoughts, (SELECT count(*) FROM homework) AS homework`!

it('fills a new topic in an older database, and never one that has data', async () => {
  await start()
  const first = counts()
  expect(first).toMatchObject({ members: everyone.length, goals: 2 })
  expect(row`SELECT 1 FROM practitioners WHERE id = 502 AND memberId = ${castId('Ines')}`).toBeDefined()

  // As if the goals had just got one more table, and homework were new.
  run`DROP TABLE goalSteps`
  run`DROP TABLE homework`
  run`DELETE FROM members WHERE id = ${castId('Sam')}`
  await start()
  expect(counts()).toEqual({ ...first, members: everyone.length - 1 })
  expect(castId('Sam')).toBeUndefined()
})

it('begins anew when a table has another column, and keeps each file that was there', async () => {
  const aside = () => readdirSync(folder).filter((name) => /^server\.db\.\d/.test(name))
  vi.useFakeTimers({ now: Date.now(), toFake: ['Date'] })
  const log = vi.spyOn(console, 'log').mockReturnValue()
  await start()
  expect(aside()).toEqual([])

  for (const column of ['color', 'weight']) {
    vi.setSystemTime(Date.now() + 5000)
    await start(schema().replace('TABLE IF NOT EXISTS goals (', `$& ${column} TEXT,`))
    expect(castId('Sam')).toBeDefined()
  }
  expect(aside()).toHaveLength(2)
  expect(log).toHaveBeenLastCalledWith(expect.stringContaining(aside()[1]!))
  vi.useRealTimers()
})

it('lets the cast act only when its clock is moved, in order', () => {
  startClock(true)
  const acts: string[] = []
  every(20, () => acts.push('greets'))
  after(30, () => {
    acts.push('answers')
    after(5, () => acts.push('adds something'))
  })
  after(10, () => {
    throw new Error('stumbles')
  })
  const report = vi.spyOn(console, 'error').mockReturnValue()
  letTimePass(9)
  expect(acts).toEqual([])
  letTimePass(31)
  expect(acts).toEqual(['greets', 'answers', 'adds something', 'greets'])
  expect(report).toHaveBeenCalledTimes(1)
  stopClock()
})
