import type { IconName } from '../icon/icons.ts'
import type { Tone } from './tone.ts'

export interface ToolLook {
  icon: IconName
  tone: Tone
}

/** The icon and colour of each tool, wherever something leads into it or tells of it. */
export const toolLooks = {
  relax: { icon: 'flame', tone: 'green' },
  journeys: { icon: 'mark', tone: 'yellow' },
  thoughts: { icon: 'bulb', tone: 'blue' },
  hope: { icon: 'sun', tone: 'purple' },
  habits: { icon: 'heart', tone: 'red' },
  goals: { icon: 'bolt', tone: 'orange' },
  circleSupport: { icon: 'friends', tone: 'purple' },
  calmReminders: { icon: 'clock', tone: 'purple' },
  sleepRoutine: { icon: 'moon', tone: 'purple' },
  collections: { icon: 'layers', tone: 'blue' },
} satisfies Record<string, ToolLook>
