/*
 * Gives an activity its icon and tone by looking up its class in a table, where many classes share
 * the look of one tool.
 */
import { toolLooks, type ToolLook } from '../../components/toneIcon/toolLooks.ts'

const { thoughts: thought, hope } = toolLooks

/** By the class that the catalogue gives. */
const looks: Record<string, ToolLook> = {
  meditation: toolLooks.relax,
  journey: toolLooks.journeys,
  ...{ basic: thought, beliefs: thought, blame: thought, evidence: thought, 'gratitude-journal': thought },
  ...{ journal: thought, positivity: thought, reframe: thought, thought, traps: thought },
  ...{ goal: hope, hope, picture: hope },
  goals: toolLooks.goals,
  social: { icon: 'friends', tone: 'yellow' },
  'sleep-routine-activity': toolLooks.sleepRoutine,
  'group-session-activity': { icon: 'video', tone: 'blue' },
  collection: toolLooks.collections,
}

/**
 * A class that the table does not hold gets a grey check mark, so callers need no fallback of
 * their own.
 */
export const activityLook = (actionClass: string): ToolLook =>
  looks[actionClass] ?? { icon: 'check', tone: 'gray' }
