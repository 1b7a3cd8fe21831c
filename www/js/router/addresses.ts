export type Params = Record<string, unknown>

/** The names of the parameters in a pattern: `pathId` and `homeworkId` in `/path/{pathId}?homeworkId`. */
export type ParamNames<Text extends string> = Text extends `${infer Path}?${infer Query}`
  ? PathNames<Path> | QueryNames<Query>
  : PathNames<Text>
type PathNames<Path extends string> = Path extends `${string}{${infer Name}}${infer Rest}`
  ? Name | PathNames<Rest>
  : never
type QueryNames<Query extends string> = Query extends `${infer Name}&${infer Rest}`
  ? Name | QueryNames<Rest>
  : Query

/** An address pattern such as `/app/path/{pathId}?homeworkId`, ready to match and to fill. */
export interface Pattern {
  readonly text: string
  readonly path: string
  readonly pathParams: readonly string[]
  readonly queryParams: readonly string[]
  readonly matcher: RegExp
}

export function compilePattern(text: string): Pattern {
  const [path = '', query = ''] = text.split('?')
  const pathParams = [...path.matchAll(/{(\w+)}/g)].map((match) => match[1]!)
  const matcher = new RegExp(`^${path.replace(/{\w+}/g, '([^/]+)')}$`)
  return { text, path, pathParams, queryParams: query.split('&').filter(Boolean), matcher }
}

/** The parameters that an address gives, all texts; nothing when the pattern's path is another one. */
export function matchAddress(pattern: Pattern, address: string): Params | undefined {
  const [path = '', query = ''] = splitAtFirst(address, '?')
  const found = pattern.matcher.exec(path)
  if (!found) return undefined
  const given = new URLSearchParams(query)
  return Object.fromEntries([
    ...pattern.pathParams.map((name, index) => [name, decode(found[index + 1]!)]),
    ...pattern.queryParams.filter((name) => given.has(name)).map((name) => [name, given.get(name)]),
  ])
}

export function buildAddress(pattern: Pattern, params: Params): string {
  const path = pattern.path.replace(/{(\w+)}/g, (_, name: string) => encodeURIComponent(asText(params[name])))
  const named = pattern.queryParams.filter((name) => isText(params[name]))
  const query = new URLSearchParams(named.map((name) => [name, asText(params[name])]))
  return named.length > 0 ? `${path}?${query}` : path
}

// Records and functions travel by reference only, never through an address.
export const isText = (value: unknown) => ['string', 'number', 'boolean'].includes(typeof value)
const asText = (value: unknown) => (isText(value) ? String(value) : '')

function splitAtFirst(text: string, mark: string) {
  const at = text.indexOf(mark)
  return at < 0 ? [text] : [text.slice(0, at), text.slice(at + 1)]
}

function decode(segment: string) {
  try {
    return decodeURIComponent(segment)
  } catch {
    return segment
  }
}
