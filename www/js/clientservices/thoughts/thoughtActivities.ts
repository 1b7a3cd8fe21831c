import type { ActivityDefinition } from '../activities/activity.ts'
import type { ThoughtType } from './thought.ts'

/** One kind of thought record. Its steps stand in a file that only the screens load. */
export interface ThoughtActivity extends ActivityDefinition {
  id: number
  activityId: number
  activityName: string
  thoughtType: ThoughtType
  /** The text key of its name. */
  activityDisplay: string
}

export type ThoughtActivityKey = keyof typeof thoughtActivities

const kind = (
  id: number,
  name: string,
  thoughtType: ThoughtType,
  displayKey: string,
  rest: Partial<ThoughtActivity> = {},
): ThoughtActivity => ({
  id,
  activityId: id,
  name,
  activityName: name,
  type: 'thoughts',
  thoughtType,
  displayKey,
  actionClass: thoughtType.toLowerCase(),
  actionTitle: name,
  activityDisplay: `THOUGHTS_ACTIVITY_${thoughtType}`,
  isSkillActivity: true,
  ...rest,
})

// prettier-ignore
export const thoughtActivities = {
  basic: kind(40, 'COMPLETED_ABC_THOUGHT_RECORD', 'BASIC', 'COMPLETE_A_BASIC_THOUGHT_ENTRY'),
  traps: kind(41, 'COMPLETED_TRAPS_THOUGHT_RECORD', 'TRAPS', 'COMPLETE_A_TRAPS_THOUGHT_ENTRY'),
  reframe: kind(4, 'COMPLETED_RETHINK', 'REFRAME', 'COMPLETE_A_REFRAME_THOUGHT_ENTRY', { actionTitle: 'COMPLETED_REFRAME_THOUGHT_RECORD' }),
  positivity: kind(33, 'COMPLETED_POSITIVITY_JOURNAL', 'POSITIVITY', 'COMPLETE_A_POSITIVE_THOUGHT_ENTRY'),
  gratitude: kind(32, 'COMPLETED_GRATITUDE_JOURNAL', 'GRATITUDE', 'COMPLETE_A_GRATITUDE_THOUGHT_ENTRY', { actionClass: 'gratitude-journal' }),
  journal: kind(9, 'COMPLETED_JOURNAL', 'JOURNAL', 'COMPLETE_A_JOURNAL_ENTRY'),
  blame: kind(42, 'COMPLETED_BLAME_THOUGHT_RECORD', 'BLAME', 'COMPLETED_A_BLAME_THOUGHT_ENTRY'),
  evidence: kind(43, 'COMPLETED_EVIDENCE_THOUGHT_RECORD', 'EVIDENCE', 'COMPLETE_AN_EVIDENCE_THOUGHT_ENTRY'),
  beliefs: kind(44, 'COMPLETED_BELIEFS_THOUGHT_RECORD', 'BELIEFS', 'COMPLETED_A_BELIEFS_THOUGHT_ENTRY'),
}
