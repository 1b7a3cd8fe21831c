import type { IconName } from '../../components/icon/icons.ts'
import type { ActivityDefinition } from '../activities/activity.ts'
import type { PathActivityType } from './path.ts'

const BY_TYPE: Partial<Record<PathActivityType, IconName>> = {
  INFOCARD: 'activity-card',
  VIDEO: 'activity-video',
  LESSON: 'activity-audio',
  AUDIO: 'activity-audio',
  MOOD: 'android-happy',
  SET_MOTIVATION: 'activity-goal',
  GOAL_SETTING: 'activity-goal',
  HEALTH: 'activity-health',
}

/** What is done in other tools, where the tool alone does not tell. */
const BY_NAME: Record<string, IconName> = {
  COMPLETED_ANXIETY_GOALS_WIZARD: 'activity-goal',
  COMPLETED_ANXIETY_YOUR_ANXIETY_GOALS: 'activity-plan',
  COMPLETED_ANXIETY_LOOKING_BACK_AT_YOUR_GOAL: 'activity-plan',
  COMPLETED_MINDFUL_MEDITATION_HABIT: 'activity-health',
}

const BY_TOOL: Partial<Record<NonNullable<ActivityDefinition['type']>, IconName>> = {
  relax: 'activity-meditate',
  thoughts: 'activity-thoughts',
  goals: 'activity-goal',
}

/** The icon of a journey's activity; the entry is that of the tool that performs it. */
export function activityIcon(type: PathActivityType, entry?: ActivityDefinition): IconName {
  const ofTool = entry?.actionClass === 'picture' ? 'activity-hope' : entry?.type && BY_TOOL[entry.type]
  return BY_TYPE[type] ?? BY_NAME[entry?.name ?? ''] ?? ofTool ?? 'activity-plan'
}
