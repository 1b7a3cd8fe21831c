import type { HabitGoal } from '../../clientservices/habits/habit.ts'

export interface Arc {
  from: number
  to: number
  kind: 'met' | 'missed' | 'open'
  /** Not reached by the chosen step. */
  isFaint?: boolean
}

/** What a ring shows of a chosen step and the day's goal: how far it is there, or how much beyond. */
export function goalArcs(steps: number, { goalOrdinal, goalMinimized }: HabitGoal, chosen?: number): Arc[] {
  const reached = chosen === undefined ? 0 : (chosen + 1) / steps
  const border = (goalMinimized ? goalOrdinal + 1 : goalOrdinal) / steps
  const near = Math.min(reached, border)
  const far = Math.max(reached, border)
  const arcs: Arc[] = goalMinimized
    ? [
        { from: 0, to: near, kind: 'met' },
        { from: border, to: reached, kind: 'missed' },
        { from: reached, to: border, kind: 'open', isFaint: true },
        { from: far, to: 1, kind: 'missed', isFaint: true },
      ]
    : [
        { from: 0, to: near, kind: 'missed' },
        { from: border, to: reached, kind: 'met' },
        { from: reached, to: border, kind: 'missed', isFaint: true },
        { from: far, to: 1, kind: 'open', isFaint: true },
      ]
  return arcs.filter(({ from, to }) => from < to)
}
