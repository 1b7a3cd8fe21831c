import { mkdirSync } from 'node:fs'
import { dirname } from 'node:path'
import { DatabaseSync, type StatementSync } from 'node:sqlite'

type Value = string | number | boolean | Uint8Array | null | undefined

let database: DatabaseSync
let statements = new Map<TemplateStringsArray, StatementSync>()

/** Opens the one database of this process. Without a file it lives in memory. */
export function openDatabase(file?: string) {
  if (file) mkdirSync(dirname(file), { recursive: true })
  database = new DatabaseSync(file ?? ':memory:')
  database.exec('PRAGMA journal_mode = WAL')
  statements = new Map()
}

/** Answers whether all of them are new. */
export function createTables(schema: string) {
  const names = [...schema.matchAll(/CREATE TABLE IF NOT EXISTS (\w+)/g)].map(([, name]) => name)
  const areNew = names.every(
    (name) => !row`SELECT 1 FROM sqlite_master WHERE type = 'table' AND name = ${name}`,
  )
  database.exec(schema)
  return areNew
}

/**
 * rows<Habit>`SELECT * FROM habits WHERE memberId = ${id}`: what stands in ${} is bound, never pasted in.
 * Empty columns are left out of the records.
 */
export function rows<Row>(query: TemplateStringsArray, ...values: Value[]) {
  return prepared(query)
    .all(...values.map(bindable))
    .map((found) => withoutNulls(found) as Row)
}

/**
 * The id of what a phone has sent before: it sends it again when the reply got lost. `owner` names the column and
 * the id of what it belongs to, as in `knownId('goalSteps', { goalId }, localId)`.
 */
export function knownId(table: string, owner: Record<string, number>, localId?: string | null) {
  if (!localId) return undefined
  const [[column, id]] = Object.entries(owner) as [[string, number]]
  const found = database
    .prepare(`SELECT id FROM ${table} WHERE ${column} = ? AND localId = ?`)
    .get(id, localId)
  return found && Number(found.id)
}

export function row<Row>(query: TemplateStringsArray, ...values: Value[]) {
  const found = prepared(query).get(...values.map(bindable))
  return found && (withoutNulls(found) as Row)
}

/** Answers the id of the row it inserted, or how many rows it changed. */
export function run(query: TemplateStringsArray, ...values: Value[]) {
  const { lastInsertRowid, changes } = prepared(query).run(...values.map(bindable))
  return { id: Number(lastInsertRowid), changes: Number(changes) }
}

/** All of it is kept, or nothing. The work may not wait for anything. */
export function together<Result>(work: () => Result): Result {
  if (database.isTransaction) return work()
  database.exec('BEGIN')
  try {
    const result = work()
    database.exec('COMMIT')
    return result
  } catch (error) {
    database.exec('ROLLBACK')
    throw error
  }
}

function prepared(query: TemplateStringsArray) {
  let statement = statements.get(query)
  if (!statement) {
    statement = database.prepare(query.join('?'))
    statements.set(query, statement)
  }
  return statement
}

function withoutNulls(found: object) {
  return Object.fromEntries(Object.entries(found).filter(([, value]) => value !== null))
}

function bindable(value: Value) {
  return typeof value === 'boolean' ? Number(value) : (value ?? null)
}
