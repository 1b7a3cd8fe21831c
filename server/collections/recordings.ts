/*
 * Ties the texts, their names and the addresses of their sounds to one set of keys. The keys of
 * the object are also a type, a check at run time narrows a plain string to that type, and the
 * address is given only for a name of that type. So a name that comes in as a plain string goes
 * through the check first.
 */
import { addressOf } from '../ground/addresses.ts'

/** What is spoken in collections. `node server/collections/media/speak.mjs` makes the sounds anew after a change. */
export const recordings = {
  'put-the-day-down': [
    'Some days take more than they give. This was one of them, and you are through it.',
    'Put both feet on the floor. Let your hands lie open in your lap, as if you had just set down two heavy bags.',
    'Breathe in. And when you breathe out, let your shoulders follow.',
    'Think of one thing today that was hard. You need not solve it. Only nod to it, as you would to somebody on the stairs.',
    'Now think of one thing that was all right. Warm water. A joke. The way home.',
    'Both belong to this day. And this day is allowed to end.',
  ],
  'an-appointment-for-your-worry': [
    'Worry likes to come at night, when nobody else is awake to answer it.',
    'So give it an appointment. Choose a time tomorrow, in daylight. Say it quietly: at five, at the kitchen table.',
    'When the worry comes now, you need not argue with it. Tell it: not now, at five.',
    'It will ask again. Minds do that. Give the same answer, as kindly as the first time.',
    'Feel the pillow under your head. It has nothing to do until the morning, and nor have you.',
    'At five you may worry as much as you like. Many worries do not even come.',
  ],
  'somebody-you-like': [
    'Think of somebody you like. It may be a friend, a sister, or the neighbor who waters your plants.',
    'See their face when they laugh. Where are they right now? What might they be doing?',
    'Say to them in your mind: I hope that you are well today.',
    'Notice what happens in your chest. It may be a lot, it may be very little. Both are fine.',
    'If you like, turn the wish into a message when this is over. Three words are enough.',
  ],
}

/**
 * Follows the keys above by itself, so a new text needs no second list of names.
 */
export type Recording = keyof typeof recordings

/**
 * `in` would also find what an object inherits: 'toString' in recordings is true, while this
 * answers false for it.
 */
export const isRecording = (name: string): name is Recording => Object.hasOwn(recordings, name)

/**
 * The key is the file name too: 'somebody-you-like' asks for
 * /collections/media/somebody-you-like.mp3. Whoever renames a key has to rename its sound.
 */
export const recordingAddress = (name: Recording) => addressOf(`/collections/media/${name}.mp3`)
