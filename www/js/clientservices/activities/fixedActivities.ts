/*
 * Joins a literal list of definitions with those of thoughtActivities into one record, keyed by
 * name except for three ids with a key of their own. Small builders fill in what groups of entries
 * share. The list calls them while the module loads, so they have to stand above it. Each call
 * gives a new record around the same definition objects, so a change to one definition shows in
 * every record handed out.
 */
import { thoughtActivities } from '../thoughts/thoughtActivities.ts'
import type { ActivityDefinition } from './activity.ts'

/** Everything that counts from the start, by key. The exercises of the server's catalogue come to it. */
export function fixedActivities(): Record<string, ActivityDefinition> {
  // The thought activities come last, and with equal keys the later entry wins, so one of them
  // would replace a fixed entry of the same key.
  const entries = [...fixed, ...Object.values(thoughtActivities)]
  // Ids 34 and 35 are both named SHARED_REPORT. By name alone the second would overwrite the
  // first, so they get separate keys. An entry without an id looks up 0, finds nothing there and
  // falls back to its name, as COMPLETED_MODULE does.
  return Object.fromEntries(entries.map((entry) => [keys[entry.id ?? 0] ?? entry.name, entry]))
}

/** The keys that are not the entry's name. */
const keys: Record<number, string> = {
  34: 'SHARED_REPORT_WITH_SELF',
  35: 'SHARED_REPORT_WITH_OTHER',
  81: 'collection',
}

/**
 * One name serves as name, display key and action title. Entries that differ spread the result and
 * put their own fields after it, because the later field wins: 73 turns the type from account into
 * my_tools that way.
 */
const wizard = (id: number, name: string, actionClass: string): ActivityDefinition => ({
  id,
  name,
  type: 'account',
  displayKey: name,
  actionClass,
  actionTitle: name,
})

/**
 * Only id and name differ between these entries. All of them show the text of a journal entry and
 * carry the journal's class and title, though their names speak of goals.
 */
const afterGoal = (id: number, name: string): ActivityDefinition => ({
  id,
  name,
  type: 'thoughts',
  displayKey: 'COMPLETE_A_JOURNAL_ENTRY',
  actionClass: 'journal',
  actionTitle: 'COMPLETED_JOURNAL',
  isSkillActivity: true,
  excludeFromHw: true,
})

/**
 * The display key is passed separately because it is not the name, as with ADD_THOUGHT for
 * ADD_THOUGHT_TO_HOPE_FEED. No actionTitle is set here.
 */
const hopePost = (id: number, name: string, displayKey: string, actionClass: string): ActivityDefinition => ({
  id,
  name,
  type: 'account',
  displayKey,
  actionClass,
  isSkillActivity: true,
})

// prettier-ignore
const fixed: ActivityDefinition[] = [
  { id: 1, name: 'LOGIN', type: 'account' },
  { id: 2, name: 'LOGOUT', type: 'account' },
  { id: 5, name: 'COMPLETED_EXPERIMENT', type: 'goals', displayKey: 'COMPLETE_AN_EXPERIMENT', actionClass: 'goal', actionTitle: 'COMPLETED_GOAL' },
  { name: 'COMPLETED_COLLECTION', activityName: 'COMPLETED_COLLECTION', actionClass: 'collection', actionTitle: 'COMPLETED_COLLECTION', isSkillActivity: true },
  { name: 'COMPLETED_MODULE', activityName: 'COMPLETED_MODULE', type: 'completed-module', actionClass: 'journey', actionTitle: 'COMPLETED_MODULE', isSkillActivity: true },
  { id: 30, name: 'POSTED_TO_COMMUNITY', type: 'social', displayKey: 'COMPLETE_A_POSITIVE_THOUGHT_ENTRY', actionClass: 'social', actionTitle: 'POSTED_TO_COMMUNITY', isSkillActivity: true },
  { id: 34, name: 'SHARED_REPORT', type: 'account', displayKey: 'SHARED_REPORT' },
  { id: 35, name: 'SHARED_REPORT', type: 'account', displayKey: 'SHARED_REPORT' },
  hopePost(36, 'ADD_PICTURE_TO_HOPE_FEED', 'ADD_PICTURE_TO_HOPE_BOARD', 'picture'),
  hopePost(37, 'ADD_THOUGHT_TO_HOPE_FEED', 'ADD_THOUGHT', 'thought'),
  hopePost(38, 'ADD_GOAL_TO_HOPE_FEED', 'ADD_GOAL', 'goal'),
  hopePost(68, 'ADD_POST_TO_HOPE_FEED', 'ADD_POST', 'picture'),
  { id: 39, name: 'CREATED_EXPERIMENT', type: 'goals', displayKey: 'CREATED_EXPERIMENT', actionClass: 'goal' },
  { id: 45, name: 'COMPLETED_ABC_PLUS_THOUGHT_RECORD', type: 'thoughts', actionClass: 'basic', actionTitle: 'COMPLETED_ABC_PLUS_THOUGHT_RECORD', isSkillActivity: true, activityDisplay: 'THOUGHTS_ACTIVITY_BASIC' },
  { id: 49, name: 'SHARED_TARNWICK_WITH_PRACITTIONER', type: 'account', displayKey: 'SHARED_TARNWICK' },
  { ...wizard(73, 'COMPLETED_SLEEP_ROUTINE', 'sleep-routine-activity'), type: 'my_tools', isSkillActivity: true },
  wizard(74, 'COMPLETED_ANXIETY_CALMING_STRATEGY_WIZARD', 'calming-strategy-activity'),
  { ...wizard(75, 'COMPLETED_ANXIETY_GOALS_WIZARD', 'goal'), isSkillActivity: true },
  wizard(76, 'COMPLETED_ANXIETY_SLEEP_ROUTINE_WIZARD', 'sleep-routine-activity'),
  wizard(77, 'COMPLETED_ANXIETY_CIRCLE_OF_SUPPORT_WIZARD', 'circle-support-activity'),
  afterGoal(78, 'COMPLETED_ANXIETY_LOOKING_BACK_AT_YOUR_GOAL'),
  afterGoal(79, 'COMPLETED_ANXIETY_YOUR_ANXIETY_GOALS'),
  { ...wizard(80, 'COMPLETED_MINDFUL_MEDITATION_HABIT', 'mindful-meditation-habit-activity'), habitId: 16 },
  { ...wizard(84, 'VIEWED_GROUP_SESSION', 'group-session-activity'), type: 'group_session', isSkillActivity: true },
  { id: 81, name: 'COLLECTION', type: 'collection', actionClass: 'collection', isSkillActivity: true, relatedActivities: [
    'COLLECTION_AUDIO_PLAYED', 'COLLECTION_VIDEO_PLAYED', 'COLLECTION_URL_OPENED', 'COLLECTION_MEDITATION_COMPLETED',
    'COLLECTION_GOAL_ADDED', 'COLLECTION_THOUGHT_COMPLETED', 'COLLECTION_HOPE_POSTED', 'COLLECTION_VIEWED',
    'COLLECTION_GUIDED_JOURNEY_OPENED', 'COLLECTION_TOOLKIT_COMPLETED', 'COLLECTION_CHAT_GROUP_OPENED', 'COLLECTION_DEEP_LINK_OPENED',
  ] },
]
