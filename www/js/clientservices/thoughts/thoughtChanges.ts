import { copyOf } from '../../helpers/copyOf.ts'
import { cleanString } from '../../helpers/texts.ts'
import type { ThoughtRecord } from './thought.ts'
import type { WholeThoughtActivity } from './thoughtFlows.ts'

/** After a step back from its end, a finished record is changed until it is finished again. */
export function beginChange(thought: ThoughtRecord) {
  thought.before ??= copyOf(thought.recordings)
}

/** The member does not want what they have changed. */
export function takeBackChange(thought: ThoughtRecord) {
  thought.recordings = thought.before ?? thought.recordings
  delete thought.before
  delete thought.drafts
}

/** Whether it has words that it did not have, answers or not. */
export function hasNewWords({ before, recordings, drafts = {} }: ThoughtRecord) {
  if (!before) return false
  const known = wordsIn(before)
  const words = [...wordsIn(recordings), ...Object.values(drafts)].map(cleanString)
  return words.some((text) => text !== '' && !known.includes(text))
}

/** Where to go on with it: at the step that was being written, or else at the first. */
export function changedStep({ recordings, drafts = {} }: ThoughtRecord, { steps }: WholeThoughtActivity) {
  const index = steps.findIndex(({ type }, index) => {
    const text = drafts[`${index}.0`]
    return text && cleanString(text) !== recordings[type]?.notes
  })
  return Math.max(0, index)
}

const wordsIn = (recordings: ThoughtRecord['recordings']) =>
  Object.values(recordings).flatMap(({ notes = '', tags = [] }) => [
    notes,
    ...tags.map(({ tagString = '' }) => tagString),
  ])
