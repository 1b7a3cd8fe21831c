import { service } from '../../foundation/reactive.ts'
import { StorageService } from './storageService.ts'
import { storedRecord } from './storedRecord.ts'

/** Earlier versions kept each under a key of its own. */
const KEYS = ['moodDraft', 'cardTexts', 'offlineSignUp', 'activeSources'] as const

/** Takes over what the member had begun before an update, and answers it by its place. */
export async function takeOldDrafts(newKey: string) {
  const [mood, cards, signUp, recordings] = await Promise.all(KEYS.map((key) => storedRecord<object>(key)))
  const byPlace = [
    ['mood', mood],
    ['signUp', signUp],
    ['recordings', recordings],
    ...Object.entries(cards ?? {}).map(([id, text]) => [`card ${id}`, text as string] as const),
  ] as const
  const drafts = Object.fromEntries(
    byPlace.filter(([, content]) => content).map(([place, content]) => [place, { content }]),
  )
  const storage = service(StorageService)
  try {
    await storage.setItemAsync(newKey, JSON.stringify(drafts))
    for (const key of KEYS) storage.removeItem(key)
  } catch {
    // The storage has told of it; the next start tries again.
  }
  return drafts
}
