import { toRaw } from 'vue'
import { compilePattern, isText, type Params, type Pattern } from './addresses.ts'

/** One row of the state table. `Given` is everything that the screen can be given. */
export interface StateRow<Name extends string = string, Given = Params> {
  /** The part before the last dot names the parent; a hyphen is no level. */
  readonly name: Name
  /** Follows the parent's address: `/days/{dayId}?homeworkId`. */
  readonly url: string
  /** The one view that the state fills. A state without one only serves its children. */
  readonly view?: string
  /** The folder under `controllers` whose `screens.ts` holds the screen. */
  readonly feature?: string
  /** The screen stays as it was while other screens cover it, so that a step back finds it unchanged. */
  readonly cache?: boolean
  /** False: other query values alone do not open the screen anew. */
  readonly reloadOnSearch?: boolean
  /** Parameters outside the address, and defaults of those in it. */
  readonly params?: Given
  /** Laid over the parent's. */
  readonly data?: Readonly<Record<string, unknown>>
  /** Has to settle before the state is entered; a failure or `false` refuses it. */
  readonly resolve?: () => unknown
}

export interface State<Name extends string = string> extends StateRow<Name> {
  readonly parent: State<Name> | undefined
  readonly pattern: Pattern
  readonly data: Readonly<Record<string, unknown>>
}

/** Keeps the order of the rows: it decides which state an address opens. A parent stands above its children. */
export function declareStates<Name extends string>(rows: readonly StateRow<Name>[]): State<Name>[] {
  const states = new Map<string, State<Name>>()
  for (const row of rows) {
    const parent = states.get(row.name.slice(0, Math.max(0, row.name.lastIndexOf('.'))))
    states.set(row.name, {
      ...row,
      parent,
      pattern: compilePattern((parent?.pattern.path ?? '') + row.url),
      data: { ...parent?.data, ...row.data },
    })
  }
  return [...states.values()]
}

/** What a state is entered with: only what it declares, with its default where nothing was given. */
export function paramsFor(state: State, given: Params): Params {
  const { params: defaults = {}, pattern } = state
  const params: Params = {}
  for (const name of [...pattern.pathParams, ...pattern.queryParams, ...Object.keys(defaults)]) {
    const value = given[name] === undefined ? freshDefault(defaults[name]) : given[name]
    if (value !== undefined) params[name] = value
  }
  return params
}

const freshDefault = (value: unknown) => (Array.isArray(value) ? [...value] : value)

export function sameParams(one: Params, other: Params, except: readonly string[] = []) {
  const names = new Set([...Object.keys(one), ...Object.keys(other)])
  return [...names].every((name) => except.includes(name) || sameValue(one[name], other[name]))
}

function sameValue(one: unknown, other: unknown) {
  // A number and its text make the same address; two fresh default lists are the same value.
  if (isText(one) && isText(other)) return String(one) === String(other)
  if (Array.isArray(one) && Array.isArray(other) && one.length + other.length === 0) return true
  return toRaw(one) === toRaw(other)
}
