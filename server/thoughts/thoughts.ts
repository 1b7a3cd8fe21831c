import type { FastifyInstance, FastifyRequest } from 'fastify'
import type { RecordingTag, ThoughtType } from '../../www/js/clientservices/thoughts/thought.ts'
import { field, number, optionalNumber, optionalText, text } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { addFirstThoughts } from './firstThoughts.ts'
import {
  archiveThought,
  keepRecording,
  keepThought,
  setTags,
  setTitle,
  thoughtCountOf,
  thoughtsOf,
  thoughtTables,
} from './records.ts'

const LONGEST_TITLE = 100
const LONGEST_TEXT = 100_000
/** Those that a new thought can have. */
const TYPES: ThoughtType[] = [
  'BASIC',
  'TRAPS',
  'REFRAME',
  'POSITIVITY',
  'GRATITUDE',
  'JOURNAL',
  'BLAME',
  'EVIDENCE',
  'BELIEFS',
  'AUDIO_DISTORTIONS',
  'AUDIO_JOURNAL',
]

export const thoughts: Subsystem = {
  tables: thoughtTables,
  firstData: ({ member }) => addFirstThoughts(member),
  context: ({ id }) => ({
    thoughtContext: { thoughts: thoughtsOf(id), totalThoughts: thoughtCountOf(id) },
  }),
  routes(app: FastifyInstance) {
    app.post('/audio/createThoughtWithType', (request) => {
      const thoughtType = text(request, 'thoughtType') as ThoughtType
      if (!TYPES.includes(thoughtType)) throw new Refusal(400)
      return keepThought(request.member.id, {
        title: text(request, 'title', LONGEST_TITLE),
        thoughtType,
        // The phone's clock may be ahead.
        createdAt: Math.min(optionalNumber(request, 'createdAt') ?? Infinity, Date.now()),
        localId: optionalText(request, 'localId') ?? undefined,
      })
    })
    app.post('/audio/postTextRecording', (request) =>
      keepRecording(request.member.id, number(request, 'thoughtId'), {
        type: text(request, 'type', 20),
        duration: number(request, 'duration'),
        notes: notesIn(request),
      }),
    )
    app.post('/audio/tag', async (request) => {
      const tags = tagsIn(field(request, 'tags'))
      setTags(request.member.id, tags[0]!.recordingId!, tags)
    })
    app.post('/audio/archiveThought', async ({ member, body }) => {
      if (!Number.isSafeInteger(body)) throw new Refusal(400)
      archiveThought(member.id, body as number)
    })
    app.post('/audio/updateThoughtTitle', async (request) =>
      setTitle(request.member.id, number(request, 'thoughtId'), text(request, 'title', LONGEST_TITLE)),
    )
    app.get('/audio/thoughts', ({ member, query }) => {
      const { offset, limit } = query as Record<string, string>
      const [from, count] = [Number(offset), Number(limit)]
      if (!(from >= 0 && count > 0 && count <= 100)) throw new Refusal(400)
      return thoughtsOf(member.id, from, count)
    })
  },
}

/** A step whose answers are tags has none, or an empty text. */
function notesIn(request: FastifyRequest) {
  const notes = field(request, 'notes') ?? ''
  if (typeof notes !== 'string' || notes.length > LONGEST_TEXT) throw new Refusal(400)
  return notes
}

/** At least one, all of the same recording. */
function tagsIn(list: unknown): RecordingTag[] {
  if (!Array.isArray(list) || list.length === 0 || JSON.stringify(list).length > LONGEST_TEXT)
    throw new Refusal(400)
  for (const given of list) {
    const tag = (given ?? {}) as Partial<RecordingTag>
    const isValid =
      Number.isSafeInteger(tag.recordingId) &&
      tag.recordingId === (list[0] as RecordingTag).recordingId &&
      ['positive', 'negative'].includes(tag.tagTypeString!) &&
      Number.isFinite(tag.tagTime) &&
      ['string', 'undefined'].includes(typeof tag.tagString) &&
      ['number', 'undefined'].includes(typeof tag.tagSpan)
    if (!isValid) throw new Refusal(400)
  }
  return list as RecordingTag[]
}
