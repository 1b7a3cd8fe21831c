import type {
  RecordingTag,
  ThoughtRecord,
  ThoughtRecording,
  ThoughtType,
} from '../../www/js/clientservices/thoughts/thought.ts'
import { knownId, row, rows, run } from '../ground/database.ts'
import { Refusal } from '../ground/refusal.ts'
import { signedAddress } from '../ground/signedAddress.ts'

export interface NewThought {
  title: string
  thoughtType: ThoughtType
  createdAt: number
  /** By which the phone names it: one that comes twice is kept once. */
  localId?: string
}

export interface NewRecording {
  type: string
  duration: number
  notes?: string
}

interface KeptThought {
  id: number
  localId?: string
  title: string
  thoughtType: ThoughtType
  createdAt: number
}

interface KeptRecording {
  id: number
  type: string
  duration: number
  notes?: string
  tags: string
  recordedAt: number
  /** The name of the file of a spoken one. */
  title?: string
}

/** A deleted thought leaves its row: it does not come back with a second copy of itself. */
export const thoughtTables = `
  CREATE TABLE IF NOT EXISTS thoughts (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
    localId TEXT,
    title TEXT NOT NULL,
    thoughtType TEXT NOT NULL,
    createdAt INTEGER NOT NULL,
    isArchived INTEGER NOT NULL DEFAULT 0,
    UNIQUE (memberId, localId)
  );
  CREATE INDEX IF NOT EXISTS thoughtsByTime ON thoughts (memberId, createdAt);
  CREATE TABLE IF NOT EXISTS thoughtRecordings (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    thoughtId INTEGER NOT NULL REFERENCES thoughts ON DELETE CASCADE,
    type TEXT NOT NULL,
    duration INTEGER NOT NULL,
    notes TEXT,
    tags TEXT NOT NULL DEFAULT '[]',
    recordedAt INTEGER NOT NULL,
    UNIQUE (thoughtId, type)
  );
`

/** Answers the id of the thought. One that is known keeps its title. */
export function keepThought(memberId: number, { localId, title, thoughtType, createdAt }: NewThought) {
  return (
    knownId('thoughts', { memberId }, localId) ??
    run`INSERT INTO thoughts (memberId, localId, title, thoughtType, createdAt)
      VALUES (${memberId}, ${localId}, ${title}, ${thoughtType}, ${createdAt})`.id
  )
}

/** Answers the id of the recording. A thought has one a type: another takes its place, tags and all. */
export function keepRecording(memberId: number, thoughtId: number, recording: NewRecording) {
  checkOwner(memberId, thoughtId)
  const { type, duration, notes } = recording
  run`INSERT INTO thoughtRecordings (thoughtId, type, duration, notes, recordedAt)
    VALUES (${thoughtId}, ${type}, ${duration}, ${notes}, ${Date.now()})
    ON CONFLICT DO UPDATE SET duration = excluded.duration, notes = excluded.notes, tags = '[]'`
  return row<{ id: number }>`
    SELECT id FROM thoughtRecordings WHERE thoughtId = ${thoughtId} AND type = ${type}`!.id
}

/** The same for a spoken one. */
export function keepSound(
  memberId: number,
  thoughtId: number,
  recording: NewRecording,
  name: string,
  content: Uint8Array,
) {
  const id = keepRecording(memberId, thoughtId, recording)
  run`INSERT INTO thoughtSounds (recordingId, name, content) VALUES (${id}, ${name}, ${content})
    ON CONFLICT DO UPDATE SET name = excluded.name, content = excluded.content`
  return id
}

/** All tags of a recording at once, in place of those that it has. */
export function setTags(memberId: number, recordingId: number, tags: RecordingTag[]) {
  const { changes } = run`UPDATE thoughtRecordings SET tags = ${JSON.stringify(tags)}
    WHERE id = ${recordingId} AND thoughtId IN (SELECT id FROM thoughts WHERE memberId = ${memberId})`
  if (changes === 0) throw new Refusal(404)
}

export function setTitle(memberId: number, id: number, title: string) {
  checkOwner(memberId, id)
  run`UPDATE thoughts SET title = ${title} WHERE id = ${id}`
}

/** Its words go for good. */
export function archiveThought(memberId: number, id: number) {
  checkOwner(memberId, id)
  run`DELETE FROM thoughtRecordings WHERE thoughtId = ${id}`
  run`UPDATE thoughts SET isArchived = 1, title = '' WHERE id = ${id}`
}

/** Newest first. */
export function thoughtsOf(memberId: number, offset = 0, limit = 10): ThoughtRecord[] {
  const thoughts = rows<KeptThought>`SELECT id, localId, title, thoughtType, createdAt FROM thoughts
    WHERE memberId = ${memberId} AND isArchived = 0 ORDER BY createdAt DESC, id DESC LIMIT ${limit} OFFSET ${offset}`
  return thoughts.map(({ localId, ...thought }) => ({
    ...thought,
    generatedId: localId,
    createdAtString: new Date(thought.createdAt).toISOString(),
    recordings: recordingsOf(thought.id),
  }))
}

export function thoughtCountOf(memberId: number) {
  return row<{ count: number }>`
    SELECT count(*) AS count FROM thoughts WHERE memberId = ${memberId} AND isArchived = 0`!.count
}

function recordingsOf(thoughtId: number): Record<string, ThoughtRecording> {
  const recordings = rows<KeptRecording>`
    SELECT id, type, duration, notes, tags, recordedAt, name AS title
    FROM thoughtRecordings LEFT JOIN thoughtSounds ON recordingId = id
    WHERE thoughtId = ${thoughtId} ORDER BY id`
  return Object.fromEntries(
    recordings.map(({ tags, ...recording }) => [
      recording.type,
      {
        ...recording,
        url: recording.title && signedAddress(`/audio/sounds/${recording.id}/${recording.title}`),
        recordedAtString: new Date(recording.recordedAt).toISOString(),
        tags: JSON.parse(tags) as RecordingTag[],
      },
    ]),
  )
}

function checkOwner(memberId: number, id: number) {
  if (!row`SELECT 1 FROM thoughts WHERE id = ${id} AND memberId = ${memberId} AND isArchived = 0`)
    throw new Refusal(404)
}
