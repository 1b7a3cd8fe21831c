import { HttpFailure } from './httpReply.ts'
import { MemberService } from './memberService.ts'
import { sendFailure } from './sendFailure.ts'

const DAY = 24 * 60 * 60 * 1000

type Find<T> = (since: number) => Promise<T | undefined>

/**
 * Sends what the server must not do twice. Where no answer comes, it may have done it all the same: then the request
 * goes once more, and from then on, also when the member tries again after a restart, a 404 says that it is done.
 *
 *     await service(LostReplies).send(`delete post ${postId}`, () =>
 *       this.authHttp.post('/groups/post/archive', { postId }),
 *     )
 *
 * Where a second request would do it twice, or its 404 means something else, `find` looks first whether it is done.
 */
export class LostReplies extends MemberService {
  /** Since when it is not known whether they are done. */
  changes: Record<string, number> = this.stored('changes', () => ({}), 'lostReplies')

  /** Rejects as the request does. */
  async send<T>(change: string, request: () => Promise<T>, find: Find<T>): Promise<T>
  async send(change: string, request: () => Promise<unknown>): Promise<unknown>
  async send<T>(change: string, request: () => Promise<T>, find?: Find<T>) {
    return this.attempt(change, request, find, true)
  }

  private async attempt<T>(
    change: string,
    request: () => Promise<T>,
    find: Find<T> | undefined,
    isFirst: boolean,
  ): Promise<T | undefined> {
    const since = this.changes[change]
    try {
      const found = since === undefined ? undefined : await find?.(since)
      // Before it goes out: the phone may end the app before the answer.
      this.note(change, since ?? Date.now())
      const reply = found ?? (await request())
      this.note(change)
      return reply
    } catch (error) {
      const failure = sendFailure(error)
      if (failure === 'unanswered' && isFirst) return this.attempt(change, request, find, false)
      if (failure === 'refused') this.note(change)
      const isDone = failure === 'refused' && (error as HttpFailure).status === 404 && since !== undefined
      if (isDone && !find) return undefined
      throw error
    }
  }

  private note(change: string, since?: number) {
    const others = Object.entries(this.changes).filter(
      ([name, time]) => name !== change && Date.now() - time < DAY,
    )
    this.changes = Object.fromEntries(since === undefined ? others : [...others, [change, since]])
    this.store('changes')
  }
}

/** For a deletion: what is gone was deleted before, on another phone or here with a reply that got lost. */
export async function evenIfGone(deletion: Promise<unknown>) {
  try {
    await deletion
  } catch (error) {
    if (!(error instanceof HttpFailure) || error.status !== 404 || error.isStale) throw error
  }
}
