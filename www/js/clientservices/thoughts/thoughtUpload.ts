import { service } from '../../foundation/reactive.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { Environment } from '../core/environmentService.ts'
import { HttpFailure } from '../core/httpReply.ts'
import type { ThoughtRecord, ThoughtRecording } from './thought.ts'
import { localIdOf } from './thoughtIds.ts'

/** A finished thought on its way to the server. */
export interface WaitingThought extends ThoughtRecord {
  /** Deleted when the server may already have had a part of it. */
  isRemoved?: boolean
}

/** The numbers that the server has given. */
export interface SavedIds {
  id: number
  /** By the type of the recording. */
  recordings: Record<string, number>
}

export async function postThoughts<Reply>(path: string, body: unknown) {
  return (await service(AuthHttp).post<Reply>(`${service(Environment).serverURL}/audio/${path}`, body)).data
}

/**
 * The thought, then each recording and its tags. Where a reply got lost, all of it is sent again: the server
 * knows the thought and its recordings by the ids of this phone.
 */
export async function uploadThought(thought: WaitingThought): Promise<SavedIds> {
  const { title, thoughtType, createdAt } = thought
  const content = { title, thoughtType, createdAt, localId: localIdOf(thought) }
  const id = await postThoughts<number>('createThoughtWithType', content)
  const recordings: SavedIds['recordings'] = {}
  if (thought.isRemoved) await archiveOnServer(id)
  else {
    for (const recording of Object.values(thought.recordings))
      recordings[recording.type] = await uploadRecording(recording, id)
  }
  return { id, recordings }
}

async function uploadRecording({ id, type, duration, notes, tags }: ThoughtRecording, thoughtId: number) {
  const content = { type, duration, thoughtId, notes, localId: id }
  const recordingId = await postThoughts<number>('postTextRecording', content)
  if (tags?.length) await postThoughts('tag', { tags: tags.map((tag) => ({ ...tag, recordingId })) })
  return recordingId
}

export async function archiveOnServer(id: number) {
  try {
    await postThoughts('archiveThought', id)
  } catch (error) {
    // Deleted before: on another phone, or here with a reply that got lost.
    if (!(error instanceof HttpFailure) || error.status !== 404) throw error
  }
}
