import { service } from '../../foundation/reactive.ts'
import { marks } from '../../platform/plainStore.ts'
import { StorageService } from '../core/storageService.ts'
import { holdsUnsent } from '../core/offlineQueue/unsent.ts'
import { removeRecordings } from '../thoughts/recordingFiles.ts'

/** `all but unsent`: the member has not asked for it, and what the server does not have yet is theirs. */
export type Wipe = 'all' | 'all but unsent'

/**
 * Wipes what the phone holds of the member, and answers whether that went well. Until then a mark stands: when
 * the app ends before the wipe has had its turn, the next start wipes first.
 */
export async function wipeStore(wipe: Wipe): Promise<boolean> {
  marks.set('wipe', wipe)
  try {
    await service(StorageService).clear(wipe === 'all' ? undefined : holdsUnsent)
    // Otherwise the next user context tells which of them nobody waits for.
    if (wipe === 'all') await removeRecordings()
    marks.remove('wipe')
    return true
  } catch {
    // The storage has told of it.
    return false
  }
}

/** What is still to be wiped. */
export function dueWipe() {
  return marks.get('wipe') as Wipe | undefined
}
