/*
 * Gives a member a few spoken thoughts to start with. A table pairs each sound file with its type,
 * length and traps, and the function below reads the files and hands them to the records module.
 * The order is fixed: a thought is kept first, then its sounds under the id that comes back, then
 * the tags under the id of the sound.
 */
import { readFileSync } from 'node:fs'
import type { RecordingTag, ThoughtType } from '../../www/js/clientservices/thoughts/thought.ts'
import { keepSound, keepThought, setTags } from './records.ts'

interface Speech {
  /** The name of its file, without the ending. */
  name: string
  type: 'thought' | 'analysis' | 'journal'
  /** In seconds. */
  duration: number
  /**
   * Not stored: the kept recording gets its sound and duration, but no notes.
   */
  sentences: string[]
  /** By the second in which they begin. */
  traps?: Record<number, string>
}

interface SpokenThought {
  title: string
  thoughtType: ThoughtType
  daysAgo: number
  speeches: Speech[]
}

/** What is spoken. `node server/thoughts/sounds/speak.mjs` makes the sounds anew after a change. */
export const spokenThoughts: SpokenThought[] = [
  {
    title: 'Rain on the roof',
    thoughtType: 'AUDIO_JOURNAL',
    daysAgo: 9,
    speeches: [
      {
        name: 'journal1',
        type: 'journal',
        duration: 9.6,
        sentences: [
          'Today I am thankful for the rain on the roof, and for my warm socks.',
          'And for the man at the station who held the door, although he was late himself.',
        ],
      },
    ],
  },
  {
    title: 'One word from Sam',
    thoughtType: 'AUDIO_DISTORTIONS',
    daysAgo: 5,
    speeches: [
      {
        name: 'thoughts1',
        type: 'thought',
        duration: 11.5,
        sentences: [
          'Sam answered with one word today. Fine.',
          'He must be fed up with me.',
          'I always talk too much.',
          'And one day, everybody will have had enough.',
        ],
        traps: { 4.1: 'mind_reading', 6.4: 'overgeneralizing,judging', 8.7: 'catastrophizing' },
      },
      {
        name: 'rethink2',
        type: 'analysis',
        duration: 9.3,
        sentences: [
          'One word is one word. He was in a meeting.',
          'Last week he brought me soup.',
          'People who are fed up with you do not bring soup.',
        ],
      },
    ],
  },
  {
    title: 'On the way home',
    thoughtType: 'AUDIO_JOURNAL',
    daysAgo: 2,
    speeches: [
      {
        name: 'journal3',
        type: 'journal',
        duration: 12.1,
        sentences: [
          'I am on my way home, and I want to say this before I forget it.',
          'Today was good. Not great, just good.',
          'I had lunch outside, and did not look at my phone once.',
        ],
      },
    ],
  },
]

export function addFirstSounds(memberId: number) {
  for (const { title, thoughtType, daysAgo, speeches } of spokenThoughts) {
    const noon = new Date()
    // A day below 1 runs back into the month before: on 3 March, 5 days ago is day -2, which is 26
    // February outside a leap year.
    noon.setDate(noon.getDate() - daysAgo)
    noon.setHours(12, 40, 0, 0)
    const thoughtId = keepThought(memberId, { title, thoughtType, createdAt: noon.getTime() })
    for (const { name, type, duration, traps = {} } of speeches) {
      const file = `${name}.m4a`
      // Resolved against this module, so the folder in which the server was started does not
      // matter.
      const content = readFileSync(new URL(`sounds/${file}`, import.meta.url))
      const recordingId = keepSound(memberId, thoughtId, { type, duration }, file, content)
      // Object keys are strings, so '4.1' is turned back into the number 4.1. Two traps in one
      // passage stay one tag, as in 'overgeneralizing,judging'.
      const tags = Object.entries(traps).map(([second, tagString]): RecordingTag => {
        return { tagString, tagTypeString: 'negative', tagTime: Number(second), recordingId }
      })
      // Has to follow keepSound, which leaves a recording with an empty list of tags.
      if (tags.length > 0) setTags(memberId, recordingId, tags)
    }
  }
}
