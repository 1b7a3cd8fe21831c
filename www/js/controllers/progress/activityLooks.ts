import type { IconName } from '../../components/icon/icons.ts'
import type { Tone } from '../../components/toneIcon/tone.ts'

interface Look {
  icon: IconName
  tone: Tone
}

const thought: Look = { icon: 'bulb', tone: 'blue' }
const hope: Look = { icon: 'sun', tone: 'purple' }

/** By the class that the catalogue gives. */
const looks: Record<string, Look> = {
  meditation: { icon: 'wind', tone: 'green' },
  journey: { icon: 'flag', tone: 'green' },
  ...{ basic: thought, beliefs: thought, blame: thought, evidence: thought, 'gratitude-journal': thought },
  ...{ journal: thought, positivity: thought, reframe: thought, thought, traps: thought },
  ...{ goal: hope, hope, picture: hope },
  goals: { icon: 'bolt', tone: 'orange' },
  social: { icon: 'friends', tone: 'yellow' },
  'sleep-routine-activity': { icon: 'moon', tone: 'purple' },
  'group-session-activity': { icon: 'video', tone: 'blue' },
  collection: { icon: 'layers', tone: 'blue' },
}

export const activityLook = (actionClass: string): Look =>
  looks[actionClass] ?? { icon: 'check', tone: 'gray' }
