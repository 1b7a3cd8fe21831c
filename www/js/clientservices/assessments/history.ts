import { addDays } from '../../helpers/dates.ts'
import { keyOrText, t } from '../../texts.ts'
import type { AssessmentRequest, AssessmentScore } from './assessments.ts'

/** From a Sunday to the Saturday after it, in every language. */
export interface AssessmentWeek {
  start: number
  end: number
  /** Finished within it, the earliest first. */
  assessments: AssessmentRequest[]
}

export interface AssessmentGroup {
  /** In the server's order. */
  assessments: AssessmentRequest[]
  /** From this week back to that of the earliest one. */
  byDate: AssessmentWeek[]
}

const finishedAt = ({ userAssessment }: AssessmentRequest) => userAssessment?.finishedAt ?? 0
const scoresOf = ({ userAssessment }: AssessmentRequest) => userAssessment?.scores ?? []
const nameOf = ({ name }: AssessmentScore) => keyOrText(name)

/** The DASS has a filter for each of its scores, everything else one by its note. */
function filtersOf(request: AssessmentRequest) {
  const { requestNote = '' } = request
  const isDASS = requestNote.includes('DASS') || requestNote === t('CHECK_IN')
  return isDASS ? scoresOf(request).map(nameOf) : [requestNote]
}

/** What was answered last comes first. */
export function buildFilterMenu(requests: readonly AssessmentRequest[]) {
  const latestFirst = [...requests].reverse().sort((one, other) => finishedAt(other) - finishedAt(one))
  return [...new Set(latestFirst.flatMap(filtersOf))]
}

export function groupAssessmentsByType(requests: readonly AssessmentRequest[], now = new Date()) {
  const filters = [...new Set(requests.flatMap(filtersOf))]
  return new Map(
    filters.map((filter): [string, AssessmentGroup] => {
      const assessments = requests.filter((request) => filtersOf(request).includes(filter))
      return [filter, { assessments, byDate: organizeByDate(assessments, now) }]
    }),
  )
}

function organizeByDate(assessments: readonly AssessmentRequest[], now: Date) {
  const inOrder = [...assessments].sort((one, other) => finishedAt(one) - finishedAt(other))
  const weeks = getAssessmentFilterDates(finishedAt(inOrder[0]!), now)
  for (const week of weeks) {
    week.assessments = inOrder.filter(
      (request) => finishedAt(request) >= week.start && finishedAt(request) <= week.end,
    )
  }
  return weeks
}

/** Back to the week that holds the given time, the latest first. */
function getAssessmentFilterDates(since: number, now: Date) {
  const weeks: AssessmentWeek[] = []
  let start = addDays(new Date(now.getFullYear(), now.getMonth(), now.getDate()), -now.getDay())
  do {
    weeks.push({ start: +start, end: +addDays(start, 7) - 1, assessments: [] })
    start = addDays(start, -7)
  } while (weeks.at(-1)!.start > since)
  return weeks
}

/** What counts under a filter: its own score, else all of them together; nothing without any. */
export function shownScore(request: AssessmentRequest, filter: string) {
  const scores = scoresOf(request)
  const own = scores.length > 1 ? scores.find((score) => nameOf(score) === filter) : undefined
  const counted = own ? [own] : scores.filter((score) => scores.length === 1 || nameOf(score) !== 'NA')
  if (counted.length === 0) return undefined
  const sum = (part: 'score' | 'maxScore') => counted.reduce((total, score) => total + score[part], 0)
  return { score: sum('score'), maxScore: sum('maxScore') }
}

/** The Sunday that closes the current week from Monday on. */
export function endOfWeek(now = new Date()) {
  return addDays(now, (7 - now.getDay()) % 7)
}
