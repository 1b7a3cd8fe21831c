import { toRaw } from 'vue'

/** In characters: a few milliseconds on a slow phone. Between two steps the page can answer a tap. */
const STEP = 50_000

/**
 * Hands on the JSON of a record: at once or, when it is longer than a step, in the end. Stops without a word
 * when the text is no longer wanted.
 */
export function jsonInSteps(record: unknown, isWanted: () => boolean, done: (text: string) => void) {
  // The reactive form would take seven times as long.
  const raw = toRaw(record) as Record<string, unknown>
  const isList = Array.isArray(raw)
  if (!isList && Object.prototype.toString.call(raw) !== '[object Object]') {
    return done(JSON.stringify(raw ?? null))
  }
  const keys = Object.keys(raw)
  const texts: string[] = []
  let next = 0

  const step = () => {
    if (!isWanted()) return
    for (let length = 0; next < keys.length; next++) {
      if (length > STEP) return void setTimeout(step)
      const key = keys[next]!
      const value = JSON.stringify(toRaw(raw[key])) as string | undefined
      length += value?.length ?? 0
      if (isList) texts.push(value ?? 'null')
      else if (value !== undefined) texts.push(`${JSON.stringify(key)}:${value}`)
    }
    done(isList ? `[${texts.join()}]` : `{${texts.join()}}`)
  }
  step()
}
