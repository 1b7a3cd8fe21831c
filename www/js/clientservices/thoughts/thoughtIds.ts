import { isNumeric } from '../../helpers/texts.ts'
import type { ThoughtRecord } from './thought.ts'

export type ThoughtId = ThoughtRecord['id']

/** By which this phone and the server know a thought that was written here. */
export const localIdOf = ({ generatedId, id }: ThoughtRecord) => generatedId ?? String(id)

/** The server has it, and has given it a number. */
export const isSaved = ({ id }: ThoughtRecord) => isNumeric(id)

/** Knows a thought by either id. A number and its text are the same. */
export const isThought = (id: ThoughtId) => (thought: ThoughtRecord) =>
  String(thought.id) === String(id) || thought.generatedId === String(id)

/** Knows it by either of its ids: not every copy has both. */
export const isCopyOf = (thought: ThoughtRecord) => (other: ThoughtRecord) =>
  isThought(thought.id)(other) || isThought(localIdOf(thought))(other)
