import { marks } from './plainStore.ts'

let isFirst = true

/**
 * A tapped notification that has started the app starts it once more when Android has ended the app and the member
 * comes back through the list of open apps. `tap` is the name of this one, the same each time.
 */
export function isRepeatedStart(tap: string) {
  const isRepeated = isFirst && marks.get('startedBy') === tap
  if (isFirst) marks.set('startedBy', tap)
  isFirst = false
  return isRepeated
}
