import { service } from '../../foundation/reactive.ts'
import { plainStore } from '../../platform/plainStore.ts'
import type { ThoughtRecord } from '../thoughts/thought.ts'
import { isSaved, isThought, localIdOf } from '../thoughts/thoughtIds.ts'
import { StorageService } from './storageService.ts'
import { parsedRecord, storedRecord } from './storedRecord.ts'

/** Earlier versions kept each under a key of its own. */
const KEYS = ['moodDraft', 'cardTexts', 'offlineSignUp', 'activeSources'] as const
const MARKS = 'rethinkReplayState'

/** Takes over what the member had begun before an update, and answers it by its place. */
export async function takeOldDrafts(newKey: string) {
  const [thoughts, ...records] = await Promise.all([
    begunThoughts(),
    ...KEYS.map((key) => storedRecord<object>(key)),
  ])
  const [mood, cards, signUp, recordings] = records
  const byPlace = [
    ['mood', mood],
    ['signUp', signUp],
    ['recordings', recordings],
    ['spokenMarks', parsedRecord(MARKS, plainStore.get(MARKS), { marks: [] })],
    ['thoughts', thoughts.length > 0 && thoughts],
    ...Object.entries(cards ?? {}).map(([id, text]) => [`card ${id}`, text as string] as const),
  ] as const
  const drafts = Object.fromEntries(
    byPlace.filter(([, content]) => content).map(([place, content]) => [place, { content }]),
  )
  const storage = service(StorageService)
  try {
    await storage.setItemAsync(newKey, JSON.stringify(drafts))
    for (const key of KEYS) storage.removeItem(key)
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
