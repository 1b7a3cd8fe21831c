import { scenes } from '../../helpers/scenes.ts'

const ofTools: Record<string, string> = {
  relax: scenes.sea,
  journeys: scenes.dusk,
  hope: scenes.dawn,
  thoughts: scenes.rain,
  goals: scenes.noon,
}

/** Unlike those of the tools, which stand beside them. */
const ofHabits: Record<string, string> = {
  'suggested-activity-sleep': scenes.night,
  'suggested-activity-eat': scenes.room,
  'suggested-activity-family': scenes.room,
  'suggested-activity-hobby': scenes.room,
  'suggested-activity-friends': scenes.dusk,
  'suggested-activity-music': scenes.night,
}

/** For what has no picture of its own. */
export const suggestionPicture = (tool: string, activityClass: string) =>
  ofTools[tool] ?? ofHabits[activityClass] ?? scenes.forest
