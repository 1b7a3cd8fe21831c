import type { TextKey } from '../../texts.ts'

const DAY = 24 * 60 * 60 * 1000

/** How many greetings each part of the day has. */
const GREETINGS = { MORNING: 6, AFTERNOON: 5, EVENING: 6 }

/** Another one each day. A greeting that fits the part of the day stays, so that none changes in sight. */
export function greetingFor(time: Date, current = ''): TextKey {
  const hour = time.getHours()
  const part = hour < 12 ? 'MORNING' : hour < 17 ? 'AFTERNOON' : 'EVENING'
  if (current.includes(part)) return current as TextKey
  const number = Math.round(+time / DAY) % 6
  return `GOOD_${part}${Math.min(number, GREETINGS[part] - 1)}` as TextKey
}
