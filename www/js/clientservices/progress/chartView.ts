/** Which days the mood chart shows, and which of them is selected. Days are those of `chartDays.ts`. */
export interface ChartView {
  /** The day on which the account was created: there is nothing before it. */
  readonly createdOn: number
  today: number
  /** Where the chart begins so far. It ends today. */
  firstDay: number
  /** The day at the left edge; a fraction while a part of it is out of sight. */
  currentLocation: number
  /** The selection is a place on the screen, from 0 at the left: days move through it. */
  activeDay: number
  /** The days went to the left last. */
  scrollLeft: boolean
}

export const DAYS_IN_SIGHT = 7
const PIECE = 30
/** Moves add up to whole days only nearly. */
const HAIR = 0.0002

export function openView(createdOn: number, today: number): ChartView {
  const age = Math.max(0, today - createdOn)
  const firstDay = today - Math.min(age, PIECE)
  return {
    createdOn: today - age,
    today,
    firstDay,
    currentLocation: lastLocation({ firstDay, today }),
    activeDay: Math.min(age, DAYS_IN_SIGHT - 1),
    scrollLeft: true,
  }
}

function lastLocation({ firstDay, today }: Pick<ChartView, 'firstDay' | 'today'>) {
  return Math.max(firstDay, today - DAYS_IN_SIGHT + 1)
}

/** The account's first day is in sight. */
export const isAtStart = ({ currentLocation, createdOn }: ChartView) => currentLocation <= createdOn
export const isAtEnd = (view: ChartView) => view.currentLocation >= lastLocation(view)

/** The days follow the finger: to the right are the earlier ones. */
export function moveView(view: ChartView, days: number) {
  const location = Math.min(view.currentLocation - days, lastLocation(view))
  view.currentLocation = Math.max(location, view.firstDay)
  view.scrollLeft = days < 0
}

/** All days of which some part is in sight, also those after today in a chart that is shorter than the screen. */
export function daysInSight({ currentLocation, firstDay, today }: ChartView) {
  const first = Math.floor(currentLocation + HAIR)
  const last = Math.min(
    Math.ceil(currentLocation - HAIR) + DAYS_IN_SIGHT - 1,
    Math.max(today, firstDay + DAYS_IN_SIGHT - 1),
  )
  return Array.from({ length: last - first + 1 }, (_, place) => first + place)
}

/** The day in the selected place. There may be none in the eighth. */
export function selectedDay(view: ChartView) {
  const { currentLocation, activeDay, scrollLeft, today } = view
  // At the edge that the days move to, the selection waits for one that is all in sight.
  const isAtEdge = activeDay === (scrollLeft ? 0 : DAYS_IN_SIGHT - 1)
  const first = isAtEdge ? Math.ceil(currentLocation - HAIR) : Math.floor(currentLocation + HAIR)
  const day = first + activeDay
  return day <= today ? day : undefined
}

/** One that is in sight, if only in part. */
export function selectDay(view: ChartView, day: number) {
  if (day > view.today) return
  view.activeDay = day - Math.floor(view.currentLocation + HAIR)
  view.scrollLeft = view.activeDay > 0
}

/** Selects a day and moves the days so that all of it is in sight. */
export function goToDay(view: ChartView, day: number) {
  const chosen = Math.min(Math.max(day, view.firstDay), view.today)
  const whole = Math.round(view.currentLocation)
  const location = Math.min(Math.max(whole, chosen - DAYS_IN_SIGHT + 1), chosen)
  moveView(view, view.currentLocation - location)
  view.activeDay = chosen - Math.round(view.currentLocation)
}

/** Where the chart begins once it has grown by a piece; nothing when it reaches back to the account's first day. */
export function earlierFirstDay({ firstDay, createdOn, today }: ChartView) {
  if (firstDay === createdOn) return undefined
  const totalDays = today - firstDay + 1
  return totalDays + PIECE > today - createdOn ? createdOn : firstDay - PIECE
}
