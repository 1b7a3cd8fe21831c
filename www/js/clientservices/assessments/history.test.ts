import { beforeAll, expect, it } from 'vitest'
import english from '../../../i18n/en.json'
import { layOut } from '../../components/assessmentHistory/layOut.ts'
import { loadDateLanguage, setDateLanguage } from '../../helpers/dates.ts'
import { setTexts } from '../../texts.ts'
import type { AssessmentRequest } from './assessments.ts'
import { buildFilterMenu, groupAssessmentsByType, shownScore } from './history.ts'

beforeAll(() => setTexts(english))

const at = (day: string, time = '12:00') => +new Date(`${day}T${time}`)
const scores = (...values: [string, number, number][]) =>
  values.map(([name, score, maxScore]) => ({ name, score, maxScore, description: '' }))

let id = 0
const finished = (
  requestNote: string,
  finishedAt: number,
  given = scores(['X', 3, 6]),
): AssessmentRequest => ({
  id: ++id,
  assessmentId: 1,
  requesterId: 0,
  createdAt: 0,
  requestNote,
  userAssessment: { finishedAt, scores: given },
})
const dass = (finishedAt: number, low = 4) =>
  finished('Weekly check-in', finishedAt, scores(['DASS21_DEPRESSION', low, 42], ['DASS21_STRESS', 21, 42]))

// A Saturday.
const now = new Date(at('2027-03-06'))

it('has a filter for each score of the DASS and one for every other note, the latest first', () => {
  const history = [
    finished('Sleep', at('2027-03-01')),
    dass(at('2027-03-03')),
    finished('', at('2027-02-01')),
  ]
  expect(buildFilterMenu(history)).toEqual(['Depression', 'Stress', 'Sleep', ''])
  const groups = groupAssessmentsByType(history, now)
  expect(groups.get('Stress')!.assessments).toEqual([history[1]])
  expect(shownScore(history[1]!, 'Stress')).toEqual({ score: 21, maxScore: 42 })
  const several = finished('Sleep', 0, scores(['A', 2, 5], ['B', 3, 5]))
  expect(shownScore(several, 'Sleep')).toEqual({ score: 5, maxScore: 10 })
  expect(shownScore(finished('Sleep', 0, []), 'Sleep')).toBeUndefined()
})

it('puts results into weeks from Sunday to Saturday, back to that of the first one', () => {
  const history = [
    finished('Sleep', at('2027-02-28', '00:00')),
    finished('Sleep', at('2027-02-27', '23:59')),
    finished('Sleep', at('2027-02-10')),
  ]
  const { byDate } = groupAssessmentsByType(history, now).get('Sleep')!
  expect(byDate.map(({ assessments }) => assessments.length)).toEqual([1, 1, 0, 1])
  expect(new Date(byDate[0]!.end).toString()).toContain('Mar 06 2027 23:59:59')
  const onSunday = groupAssessmentsByType(history, new Date(at('2027-03-07'))).get('Sleep')!
  expect(onSunday.byDate.map(({ assessments }) => assessments.length)).toEqual([0, 1, 1, 0, 1])
})

it('draws each result at its day and height, and lines towards those out of sight', async () => {
  // A Wednesday each.
  const days = ['2027-03-03', '2027-02-24', '2026-12-30', '2026-12-23']
  const { byDate } = groupAssessmentsByType(
    days.map((day) => dass(at(day))),
    now,
  ).get('Stress')!
  const { dots, lines, sections } = layOut(byDate, 0, 'Stress', 390, 1170)
  expect(sections.map(({ label }) => label)).toEqual([
    '1/24-30',
    '1/31-2/6',
    '2/7-13',
    '2/14-20',
    '2/21-27',
    '2/28-3/6',
  ])
  expect(dots.at(-1)).toEqual({ x: (55 / 7) * 4 + 325, y: 95, score: 21 })
  expect(lines.map(([from, to]) => [from.x < 0, to.x < 390])).toEqual([
    [false, true],
    [true, true],
  ])

  // Only American English puts the month first.
  setDateLanguage(await loadDateLanguage('es'))
  const inSpanish = layOut(byDate, 0, 'Stress', 390, 1170).sections
  setDateLanguage(await loadDateLanguage('en'))
  expect(inSpanish.slice(-2).map(({ label }) => label)).toEqual(['21-27/2', '28/2-6/3'])

  const gap = layOut(byDate, 2, 'Stress', 390, 1170)
  expect([gap.dots, gap.lines.map(([from, to]) => [from.x, to.x])]).toEqual([[], [[-585, 1755]]])
})
