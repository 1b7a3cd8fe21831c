import { service } from '../../foundation/reactive.ts'
import { plainStore } from '../../platform/plainStore.ts'
import type { ThoughtRecord } from '../thoughts/thought.ts'
import { isSaved, isThought, localIdOf } from '../thoughts/thoughtIds.ts'
import { StorageService } from './storageService.ts'
import { parsedRecord, storedRecord } from './storedRecord.ts'

/** Earlier versions kept the marks of a spoken thought under a key of their own. */
const MARKS = 'rethinkReplayState'

/** Takes over what the member had begun before an update, and answers it by its place. */
export async function takeOldDrafts(newKey: string) {
  const marks = parsedRecord(MARKS, plainStore.get(MARKS), { marks: [] })
  const drafts: Record<string, { content: unknown }> = Object.fromEntries([
    ...(marks ? [['spokenMarks', { content: marks }]] : []),
    ...(await begunThoughts()).map((thought) => [`thought ${thought.id}`, { content: thought }]),
  ])
  try {
    await service(StorageService).setItemAsync(newKey, JSON.stringify(drafts))
    plainStore.remove(MARKS)
  } catch {
    // The storage has told of it; the next start tries again.
  }
  return drafts
}

/** They stood among the finished ones, which the server has or is to get. */
async function begunThoughts() {
  const [listed, waiting] = await Promise.all([
    storedRecord<{ thoughts: ThoughtRecord[] }>('audioContext', { thoughts: [] }),
    storedRecord<ThoughtRecord[]>('offlineThoughts', []),
  ])
  const isFinished = (thought: ThoughtRecord) =>
    isSaved(thought) || waiting?.some(isThought(localIdOf(thought)))
  return (listed?.thoughts ?? []).filter((thought) => !isFinished(thought))
}
