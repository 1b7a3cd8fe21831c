import { holdsUnsent } from '../clientservices/core/offlineQueues.ts'
import { StorageService } from '../clientservices/core/storageService.ts'
import { service } from '../foundation/reactive.ts'
import { plainStore } from '../platform/plainStore.ts'

/** `all but unsent`: the member has not asked for it, and what the server does not have yet is theirs. */
export type Wipe = 'all' | 'all but unsent'

const DUE = 'wipeDue'

/**
 * Wipes what the phone holds of the member, and answers whether that went well. Until then a mark stands in the
 * plain store: when the app ends before its turn comes, the next start wipes first.
 */
export async function wipeStore(wipe: Wipe): Promise<boolean> {
  const wiped = service(StorageService).clear(wipe === 'all' ? undefined : holdsUnsent)
  // Only now: where there is no secure store, the plain one has just been emptied.
  plainStore.set(DUE, wipe)
  try {
    await wiped
    plainStore.remove(DUE)
    return true
  } catch {
    // The storage has told of it.
    return false
  }
}

export function dueWipe() {
  return plainStore.get(DUE) as Wipe | undefined
}
