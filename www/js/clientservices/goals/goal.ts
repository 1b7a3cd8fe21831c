export interface GoalContext {
  /** The newest stands last. */
  accountGoals: AccountGoal[]
  /** By the day string that each step is planned for. */
  accountSubGoals: Record<string, SubGoal[]>
}

/** A number from the server, or a text of this phone until the server has it. */
export type GoalId = number | string

interface KnownById {
  id?: GoalId
  /** The text by which the phone has named it. It goes on finding the record when the server's number is there. */
  localId?: string
}

export interface AccountGoal extends KnownById {
  title: string
  color: string
  createdAt: number
  /** The one that the member works on. */
  active?: boolean
  /** The key of the suggested goal that it is, or a title. Never sent. */
  displayKey?: string
}

/** A step towards a goal. */
export interface SubGoal extends KnownById {
  goalId: GoalId
  title: string
  /** The day string of the plan; the server can also send a time. */
  day: string | number
  /** 0 to 10, as the member expects it. -1: the care team has set the step. */
  difficulty: number
  /** As the member found it. */
  actualDifficulty?: number
  createdAt: number
  createdAtString?: string
  /** Made offline together with its goal. Never sent. */
  isOfOfflineGoal?: boolean
  achievedRecordedAt?: number | null
  achievedRecordedAtString?: string
}

export function hasId({ id, localId }: KnownById, wanted?: GoalId) {
  return wanted !== undefined && [String(id), localId].includes(String(wanted))
}

export function isSameRecord(one: KnownById, other: KnownById) {
  return hasId(one, other.id) || hasId(one, other.localId)
}

export const isStepOf = (step: SubGoal, goal: KnownById) => hasId(goal, step.goalId)

export const isAchieved = ({ achievedRecordedAt }: SubGoal) => (achievedRecordedAt ?? null) !== null

/** Of all days, in their order; each with the day that it is filed under. */
export const allSteps = (
  days: GoalContext['accountSubGoals'],
  fits: (step: SubGoal) => boolean = () => true,
) => Object.entries(days).flatMap(([day, steps]) => steps.filter(fits).map((step) => ({ ...step, day })))
