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

/** Whether its answers and marks are not as they were, or new words wait to be an answer. */
export function isChanged({ before, recordings, drafts = {} }: ThoughtRecord) {
  if (!before) return false
  const known = contentOf(before)
  const isNew = (text: string) => text !== '' && !known.includes(JSON.stringify(cleanString(text)))
  return contentOf(recordings) !== known || Object.values(drafts).some(isNew)
}

/** Where to go on with it: at the step that was being written, or else at the first. */
export function changedStep({ recordings, drafts = {} }: ThoughtRecord, { steps }: WholeThoughtActivity) {
  const index = steps.findIndex(({ type }, index) => {
    const text = drafts[`${index}.0`]
    return text && cleanString(text) !== recordings[type]?.notes
  })
  return Math.max(0, index)
}

/** Without what the phone and the server note beside it. */
const contentOf = (recordings: ThoughtRecord['recordings']) =>
  JSON.stringify(
    Object.values(recordings).map(({ notes = '', tags = [] }) => [
      cleanString(notes),
      tags.map((tag) => [cleanString(tag.tagString ?? ''), tag.tagTypeString, tag.tagTime, tag.tagSpan]),
    ]),
  )
