/*
 * Names the public communities and brings each together with its past talk, which has a module of
 * its own. `communities.ts` goes through the list in order, stores each entry with a place counted
 * from 0, so Gratitude is 0 and Living with worry is 1, and then turns its past into posts. Its
 * route for pictures also looks here, and answers 404 for a picture that no entry names.
 */
import { awake } from './communityTalk/awake.ts'
import { bodyAndMind } from './communityTalk/bodyAndMind.ts'
import { gratitude } from './communityTalk/gratitude.ts'
import { missing } from './communityTalk/missing.ts'
import { quietMinutes } from './communityTalk/quietMinutes.ts'
import { smallSteps } from './communityTalk/smallSteps.ts'
import { wordsToKeep } from './communityTalk/wordsToKeep.ts'
import { worry } from './communityTalk/worry.ts'

export interface Community {
  /**
   * Stored as the id of the group, so no two may share one. `STEPS` in `communities.ts` relies on
   * 3 being the community of steps.
   */
  id: number
  /** The app has it, and the description, in the member's language. */
  name: string
  /**
   * Has to match the English texts of the app word for word, as `communities.test.ts` checks.
   */
  description: string
  /** One of `pictures/communities/`. */
  picture: string
  /**
   * Counts as false if left out.
   */
  featured?: boolean
  past: string
}

/** The app knows the ids of those that its tools lead to: 2, 3, 4, 6 and 18. */
export const communityList: Community[] = [
  {
    id: 4,
    name: 'Gratitude',
    description: 'One good thing a day. It can be very small.',
    picture: 'gratitude',
    featured: true,
    past: gratitude,
  },
  {
    id: 9,
    name: 'Living with worry',
    description: 'For racing hearts and heads, by people who know both.',
    picture: 'worry',
    past: worry,
  },
  {
    id: 7,
    name: 'Awake at night',
    description: 'Somebody is always up. Come and sit with us.',
    picture: 'awake',
    past: awake,
  },
  {
    id: 3,
    name: 'Small steps',
    description: 'Steps that we’ve done. Take one home, if it suits you.',
    picture: 'steps',
    past: smallSteps,
  },
  {
    id: 6,
    name: 'Body and mind',
    description: 'Eating, moving, resting, and being kind to yourself about all three.',
    picture: 'body',
    past: bodyAndMind,
  },
  {
    id: 18,
    name: 'Quiet minutes',
    description: 'How we come to rest, and what we hear when we do.',
    picture: 'quiet',
    past: quietMinutes,
  },
  {
    id: 2,
    name: 'Words to keep',
    description: 'Sentences that have carried us through a day.',
    picture: 'words',
    past: wordsToKeep,
  },
  {
    id: 11,
    name: 'Missing someone',
    description: 'For everybody who sets one place too many.',
    picture: 'missing',
    past: missing,
  },
]
