import { marks } from '../../../platform/plainStore.ts'

/** The keys of queues that do not tell by their name that they are one. */
const MARK = 'queues'
const markedKeys = () => marks.get(MARK)?.split(',') ?? []

/** Whether the key holds changes that the server does not have yet: also of a queue that this run has not needed. */
export function holdsUnsent(key: string) {
  return key.startsWith('offline') || markedKeys().includes(key)
}

export function markAsUnsent(key: string) {
  if (!holdsUnsent(key)) marks.set(MARK, [...markedKeys(), key].join())
}
