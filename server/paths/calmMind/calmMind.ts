import { picture } from '../../pictures/pictures.ts'
import { journey } from '../journey.ts'
import { firstPause } from './firstPause.ts'
import { longWayOut } from './longWayOut.ts'
import { lookingBack } from './lookingBack.ts'
import { noticing } from './noticing.ts'
import { oneRung } from './oneRung.ts'
import { untangling } from './untangling.ts'
import { wantedBack } from './wantedBack.ts'

/** A week for a mind that will not keep still. */
export const calmMind = journey({
  id: 5,
  name: 'Calm for a busy mind',
  description:
    'Seven short days on worry: what it wants, how to slow it down, and what to do with the room it leaves.',
  byline: 'Seven days, a few minutes each',
  backgroundImageUrl: picture('dawn', 1),
  hidden: false,
  days: [firstPause, wantedBack, noticing, untangling, longWayOut, oneRung, lookingBack],
})
