import type { IconName } from '../../components/icon/icons.ts'

interface Look {
  icon: IconName
  color: 'green' | 'blue' | 'purple' | 'orange' | 'yellow' | 'gray'
}

const thought: Look = { icon: 'bulb', color: 'blue' }
const hope: Look = { icon: 'sun', color: 'purple' }

/** By the class that the catalogue gives. */
const looks: Record<string, Look> = {
  meditation: { icon: 'wind', color: 'green' },
  journey: { icon: 'flag', color: 'green' },
  ...{ basic: thought, beliefs: thought, blame: thought, evidence: thought, 'gratitude-journal': thought },
  ...{ journal: thought, positivity: thought, reframe: thought, thought, traps: thought },
  ...{ goal: hope, hope, picture: hope },
  goals: { icon: 'bolt', color: 'orange' },
  social: { icon: 'friends', color: 'yellow' },
  'sleep-routine-activity': { icon: 'moon', color: 'purple' },
  'group-session-activity': { icon: 'video', color: 'blue' },
  collection: { icon: 'layers', color: 'blue' },
}

export const activityLook = (actionClass: string): Look =>
  looks[actionClass] ?? { icon: 'check', color: 'gray' }
