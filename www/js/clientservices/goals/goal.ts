export interface GoalContext {
  /** The newest stands last. */
  accountGoals: AccountGoal[]
  /** By the day string that each step is planned for. */
  accountSubGoals: Record<string, SubGoal[]>
}

/** A number from the server, or a text of this phone until the server has it. */
export type GoalId = number | string

export interface AccountGoal {
  id?: GoalId
  title: string
  color: string
  createdAt: number
  /** The one that the member works on. */
  active?: boolean
  createdOffline?: boolean
}

/** A step towards a goal. */
export interface SubGoal {
  id?: GoalId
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
  achievedRecordedAt?: number | null
  achievedRecordedAtString?: string
  createdOffline?: boolean
  achievedRecordedAtRequestUpdate?: boolean
}
