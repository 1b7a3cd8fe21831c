import type { AssessmentRequest, AssessmentScore } from '../../clientservices/assessments/assessments.ts'
import { formatDate, hasMonthFirst, monthBefore } from '../../helpers/dates.ts'

/** On a dark ground, one for each score; the last for all further ones. */
const PALETTE = [
  'rgb(27,200,140)',
  'rgb(47,150,244)',
  'rgb(155,148,225)',
  'rgb(255,102,105)',
  'rgb(255,141,110)',
  'rgb(255,193,94)',
  'rgb(247,190,195)',
  'rgb(153,155,160)',
  'rgb(247,247,247)',
] as const

export interface ShownScore extends AssessmentScore {
  color: string
  active: boolean
}

export function shownScores(scores: readonly AssessmentScore[]): ShownScore[] {
  return scores.map((score, index) => ({
    color: PALETTE[Math.min(index, PALETTE.length - 1)]!,
    active: true,
    ...score,
  }))
}

/** A tap on a score shows it alone, and a tap on the only one shows all again. */
export function toggleActive(scores: ShownScore[], index: number) {
  const isAlone = scores.every(({ active }, other) => active === (other === index))
  scores.forEach((score, other) => (score.active = isAlone || other === index))
}

export interface Trend {
  labels: string[]
  /** The top of the axis. */
  max: number
  series: { name: string; color: string; values: (number | null)[] }[]
}

/** How the active scores went. The axis stays as it is for all of them. */
export function trendOf(scores: readonly ShownScore[], histories: readonly AssessmentRequest[]): Trend {
  const max = Math.max(1, ...scores.map(({ maxScore }) => maxScore))
  const times = histories.map(({ userAssessment }) => userAssessment?.finishedAt ?? 0)
  if (histories.length <= 1) {
    const [end = Date.now()] = times
    return { labels: [monthBefore(end), end].map(dayOf), max, series: [] }
  }
  const series = scores
    .filter(({ active }) => active)
    .map(({ name, color }) => ({
      name,
      color,
      values: histories.map(({ userAssessment }) => {
        // A time without it leaves a gap: the others stay above their dates.
        return userAssessment?.scores?.find((score) => score.name === name)?.score ?? null
      }),
    }))
  return { labels: times.map(dayOf), max, series }
}

const dayOf = (time: number) => formatDate(time, hasMonthFirst() ? 'MM/DD' : 'DD/MM')
