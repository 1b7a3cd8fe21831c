import type { AssessmentRequest } from '../../clientservices/assessments/assessments.ts'
import { shownScore, type AssessmentWeek } from '../../clientservices/assessments/history.ts'
import { formatDate, hasMonthFirst } from '../../helpers/dates.ts'

export const SECTION_COUNT = 6
export const HEIGHT = 150
const SPACE_FOR_LABEL = 40
/** Of a dot, so that it shows whole. */
const LOWEST = HEIGHT - 5

interface Point {
  x: number
  y: number
}

export interface WeeksInChart {
  /** The latest one at the right. On the left they may be missing. */
  sections: { left: number; label?: string }[]
  dots: (Point & { score: number })[]
  /** From dot to dot, and out of the chart towards results in other weeks. */
  lines: [Point, Point][]
}

/** Six weeks side by side, with their results. `far` is how wide the chart would be in pixels of the screen. */
export function layOut(
  byDate: readonly AssessmentWeek[],
  startIndex: number,
  filter: string,
  width: number,
  far = width,
): WeeksInChart {
  const sectionWidth = width / SECTION_COUNT
  const weeks = byDate.slice(startIndex, startIndex + SECTION_COUNT)
  const sections = Array.from({ length: SECTION_COUNT }, (_, index) => {
    const week = weeks[SECTION_COUNT - 1 - index]
    return { left: index * sectionWidth, week, label: week && weekLabel(week) }
  })

  const dots = sections.flatMap(({ left, week }) =>
    (week?.assessments ?? []).flatMap((request) => {
      const place = heightOf(request, filter)
      if (!place) return []
      const day = new Date(request.userAssessment!.finishedAt!).getDay() + 1
      const x = ((sectionWidth - 10) / 7) * day + left
      return { x, y: Math.min(place.y, LOWEST), score: place.score }
    }),
  )
  const lines = dots.slice(1).map((dot, index): [Point, Point] => [dots[index]!, dot])

  const older = outOfSight(byDate.slice(startIndex + SECTION_COUNT), filter, -far / 2)
  const newer = outOfSight(byDate.slice(0, startIndex).reverse(), filter, far * 1.5)
  // With nothing in sight, one line leads from edge to edge.
  const first = dots[0] ?? newer
  if (older && first) lines.push([older, first])
  if (newer && dots.length > 0) lines.push([dots.at(-1)!, newer])
  return { sections: sections.map(({ left, label }) => ({ left, label })), dots, lines }
}

/** The result that is nearest, beyond the edge. */
function outOfSight(weeks: readonly AssessmentWeek[], filter: string, x: number): Point | undefined {
  const request = weeks.find(({ assessments }) => assessments.length > 0)?.assessments[0]
  const place = request && heightOf(request, filter)
  return place && { x, y: place.y }
}

function heightOf(request: AssessmentRequest, filter: string) {
  const shown = shownScore(request, filter)
  if (!shown?.maxScore) return undefined
  const { score, maxScore } = shown
  return { score, y: HEIGHT - (HEIGHT - SPACE_FOR_LABEL) * (score / maxScore) }
}

/** Such as 3/1-7 or 2/26-3/4, and 1-7/3 or 26/2-4/3 where the day comes first. */
function weekLabel({ start, end }: AssessmentWeek) {
  const isSameMonth = new Date(start).getMonth() === new Date(end).getMonth()
  const [first, last] = hasMonthFirst() ? ['L', 'D'] : ['D', 'L']
  return `${formatDate(start, isSameMonth ? first! : 'L')}-${formatDate(end, isSameMonth ? last! : 'L')}`
}
