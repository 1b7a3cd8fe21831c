/*
 * Gives clients with mood entries a chart configuration, which is stored on the client object
 * itself. Each entry becomes a point that keeps its source entry and its class, so that the
 * tooltip can build its markup later, when it is asked for.
 */
import { service } from '../../foundation/reactive.ts'
import { COLORS } from '../../helpers/colors.ts'
import { formatDate } from '../../helpers/dates.ts'
import { escapeMarkup } from '../../helpers/escapeMarkup.ts'
import type { HabitDataEntry } from '../habits/habit.ts'
import { HabitTexts } from '../habits/habitTexts.ts'
import type { ChartPoint, ClientChart } from './chart.ts'
import type { PractitionerClient } from './client.ts'

const DAY = 86_400_000

export interface MoodPoint extends ChartPoint {
  entry: HabitDataEntry
  moodClass: string | undefined
}

/** Draws the last seven days of those clients who have moods, in place. */
export function addMoodChartData(clients: PractitionerClient[]) {
  for (const client of clients) if (client.moodData) client.moodChart = chartOf(client.moodData)
  return clients
}

function chartOf(moodData: HabitDataEntry[]): ClientChart<MoodPoint> {
  const texts = service(HabitTexts)
  // Sorts the client's own array, so `moodData` stays in order of time afterwards.
  moodData.sort((a, b) => Number(a.experiencedAt) - Number(b.experiencedAt))
  const midnight = new Date().setHours(0, 0, 0, 0)
  // Steps of 24 hours, whatever the clock does.
  const min = midnight - 6 * DAY
  // A `valueInt` of 1 takes `COLORS[6]` and 7 takes `COLORS[0]`. An entry exactly at `min` is
  // dropped.
  const points = moodData
    .map((entry) => ({
      x: Number(entry.experiencedAt),
      y: entry.valueInt!,
      color: COLORS[7 - entry.valueInt!]!,
      moodClass: texts.getMoodClassFromData(entry),
      entry,
    }))
    .filter(({ x }) => x > min)
  // With today the 10th, the eight ticks run from the 4th to the 11th, which equals `max`.
  return {
    height: 40,
    yAxis: { min: 0, max: 8 },
    xAxis: { min, max: midnight + DAY, ticks: Array.from({ length: 8 }, (_, day) => min + day * DAY) },
    series: [{ name: '', points }],
    tooltip: ({ x, entry, moodClass }) =>
      `<small>${formatDate(x, 'MMM DD, YYYY h:mm a')}</small><br>` +
      `<span class="${moodClass ?? ''}">${escapeMarkup(texts.getHabitDisplayFromData(entry))}</span>`,
  }
}
