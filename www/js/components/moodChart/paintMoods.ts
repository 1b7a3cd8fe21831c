import { COLORS, token } from '../../helpers/colors.ts'
import { drawMoodFace } from '../moodFace/face.ts'

/** A habit's goal was met or missed, or there is nothing to show. */
export type BarLook = 'met' | 'missed' | 'empty'

export interface ChartDay {
  /** Its number on the calendar. */
  day: number
  /** Above its column; empty for a day that has not come. */
  label: string
  /** What the chart shows of it, in words. */
  text: string
  isSelected?: boolean
  bar?: { height: number; look: BarLook } | undefined
}

export interface MoodsInChart {
  /** At the left edge, in days. */
  location: number
  days: readonly ChartDay[]
  /** In order of time, each at its day and time of day. */
  moods: readonly { place: number; value: number }[]
}

/** In CSS pixels. */
export const CHART_HEIGHT = 150
export const moodHeight = (value: number) => CHART_HEIGHT - (20 + ((value - 1) / 6) * 95)

const LABEL_LINE = 15
const BAR_WIDTH = 0.3

/** Seven days side by side: their bars below, then the line through all moods, then the moods themselves. */
export function paintMoods(canvas: CanvasRenderingContext2D, width: number, chart: MoodsInChart) {
  const section = width / 7
  const x = (place: number) => (place - chart.location) * section
  const { fontFamily, fontSize } = getComputedStyle(canvas.canvas)
  // Dates grow with the system's text size as far as their column allows.
  const font = `${Math.min(parseFloat(fontSize), section / 3.6)}px ${fontFamily}`
  chart.days.forEach((day) => paintDay(canvas, day, x(day.day), section, font))
  paintGrid(canvas, width)
  for (const day of chart.days) if (day.bar) paintBar(canvas, day.bar, x(day.day + 0.5), section * BAR_WIDTH)

  const points = chart.moods.map(({ place, value }) => ({ place, value, x: x(place), y: moodHeight(value) }))
  paintLine(canvas, points)
  const selected = chart.days.find(({ isSelected }) => isSelected)?.day
  for (const point of points) {
    if (Math.floor(point.place) === selected) drawMoodFace(canvas, point.value, { ...point, size: 22 })
    else paintDot(canvas, point)
  }
}

function paintDay(
  canvas: CanvasRenderingContext2D,
  day: ChartDay,
  left: number,
  width: number,
  font: string,
) {
  const { isSelected, label } = day
  if (isSelected || day.day % 2 === 0) {
    canvas.fillStyle = token(isSelected ? 'green-mist' : 'mist')
    canvas.beginPath()
    canvas.roundRect(left, 0, width, CHART_HEIGHT, 8)
    canvas.fill()
  }
  canvas.font = `${isSelected ? 680 : 450} ${font}`
  canvas.textAlign = 'center'
  canvas.fillStyle = token(isSelected ? 'ink' : 'ink-soft')
  canvas.fillText(label, left + width / 2, LABEL_LINE)
}

function paintGrid(canvas: CanvasRenderingContext2D, width: number) {
  canvas.strokeStyle = token('line')
  canvas.beginPath()
  for (const value of [1, 4, 7]) {
    canvas.moveTo(0, moodHeight(value))
    canvas.lineTo(width, moodHeight(value))
  }
  canvas.stroke()
}

/** A goal that was met is a full bar, a missed one an outline: nobody needs the colours. */
function paintBar(
  canvas: CanvasRenderingContext2D,
  { height, look }: NonNullable<ChartDay['bar']>,
  middle: number,
  width: number,
) {
  const color = token({ met: 'data-green', missed: 'data-orange', empty: 'line-strong' }[look])
  Object.assign(canvas, { fillStyle: color, strokeStyle: color, lineWidth: 1.5 })
  canvas.beginPath()
  canvas.roundRect(middle - width / 2, CHART_HEIGHT - height, width, height + 8, 4)
  canvas.save()
  canvas.globalAlpha = { met: 0.4, missed: 0.12, empty: 0.25 }[look]
  canvas.fill()
  canvas.restore()
  if (look === 'missed') canvas.stroke()
}

function paintLine(canvas: CanvasRenderingContext2D, points: { x: number; y: number }[]) {
  Object.assign(canvas, { strokeStyle: token('ink-soft'), lineWidth: 2, lineJoin: 'round' })
  canvas.beginPath()
  for (const { x, y } of points) canvas.lineTo(x, y)
  canvas.stroke()
}

function paintDot(
  canvas: CanvasRenderingContext2D,
  { x, y, value }: { x: number; y: number; value: number },
) {
  Object.assign(canvas, { fillStyle: COLORS[7 - value], strokeStyle: token('ink-soft'), lineWidth: 1.5 })
  canvas.beginPath()
  canvas.arc(x, y, 4.5, 0, 2 * Math.PI)
  canvas.fill()
  canvas.stroke()
}
