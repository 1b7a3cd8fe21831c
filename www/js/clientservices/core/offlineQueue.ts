import { reportCaught } from '../../foundation/errors.ts'
import { on } from '../../foundation/events.ts'
import { Reactive, service } from '../../foundation/reactive.ts'
import { AccountService } from '../account/accountService.ts'
import { Environment } from './environmentService.ts'
import { HttpFailure } from './httpReply.ts'
import { StorageService } from './storageService.ts'
import { storedRecord } from './storedRecord.ts'

/** Kept: it will be sent later. Refused: it will not. */
export type Outcome = 'delivered' | 'kept' | 'refused'

interface Rules<Entry> {
  /** Under which the entries are stored. */
  key: string
  /** One request with the oldest entry, or with all of them when they go together. */
  send(entries: Entry[]): Promise<unknown>
  together?: boolean
  /** The place to tell the member: whoever made the change may be long gone. */
  refused(error: unknown, entries: Entry[]): void
}

interface Item<Entry> {
  entry: Entry
  /** Nobody waits any more for an entry of an earlier run. */
  tell?: (outcome: Outcome) => void
}

const RETRY_AFTER = 30_000

/**
 * Brings the member's changes to the server, in their order, however long the network takes. An entry is
 * stored before it is sent and leaves only when the server has answered it. So when a reply gets lost, the
 * server receives the entry twice, but never after a later one: a value that is set ends up right. An entry
 * that adds something needs an id of its own, by which the server knows it again.
 */
export class OfflineQueue<Entry> extends Reactive {
  private readonly account = service(AccountService)
  private readonly environment = service(Environment)
  private readonly storage = service(StorageService)
  private readonly rules: Rules<Entry>
  private items: Item<Entry>[] = []
  private isSending = false
  private isWanted = false
  private stored = Promise.resolve()
  private retry?: ReturnType<typeof setTimeout>
  /** Grows at sign-out: a reply to an earlier member's request changes nothing. */
  private member = 0

  constructor(rules: Rules<Entry>) {
    super()
    this.rules = rules
    on('event:online', () => void this.send())
    on('event:userContextInitialized', () => void this.send())
  }

  /** Oldest first. Not to be changed in place: the first may be on its way. */
  get entries(): Entry[] {
    return this.items.map(({ entry }) => entry)
  }

  /** Answers as soon as it is known what becomes of the entry. */
  add(entry: Entry): Promise<Outcome> {
    return new Promise((tell) => {
      this.items.push({ entry, tell })
      this.store()
      void this.send()
    })
  }

  /** With the start-up reads. */
  async restore() {
    const entries = (await storedRecord<Entry[]>(this.rules.key)) ?? []
    this.items.unshift(...entries.map((entry) => ({ entry })))
  }

  /** At sign-out. */
  clear() {
    for (const { tell } of this.items) tell?.('refused')
    this.items = []
    this.member++
    this.isSending = false
    clearTimeout(this.retry)
    this.storage.removeItem(this.rules.key)
  }

  private async send() {
    this.isWanted = true
    if (this.isSending) return
    this.isSending = true
    clearTimeout(this.retry)
    const { member } = this
    while (this.isWanted && this.items.length > 0 && this.canSend()) {
      // True again when the network comes back while this request still waits for it.
      this.isWanted = false
      await this.stored
      if (member !== this.member) return
      const sent = this.rules.together ? [...this.items] : this.items.slice(0, 1)
      const entries = sent.map(({ entry }) => entry)
      const { outcome, error } = await this.attempt(entries)
      if (member !== this.member) return
      if (outcome === 'kept') continue
      this.isWanted = true
      this.items.splice(0, sent.length)
      this.store()
      // Apart from this run, which a fault in there must not stop.
      if (outcome === 'refused') queueMicrotask(() => this.rules.refused(error, entries))
      for (const { tell } of sent) tell?.(outcome)
    }
    this.isSending = false
    for (const { tell } of this.items) tell?.('kept')
    if (this.items.length > 0 && this.canSend()) {
      this.retry = setTimeout(() => void this.send(), RETRY_AFTER)
    }
  }

  private canSend() {
    // Without a user context of this run the sign-in may be over, or the entries not all restored.
    return this.environment.isOnline() && this.account.isLoggedIn() && this.account.retrievedUserContext
  }

  private async attempt(entries: Entry[]): Promise<{ outcome: Outcome; error?: unknown }> {
    try {
      await this.rules.send(entries)
      return { outcome: 'delivered' }
    } catch (error) {
      return { outcome: isAnswer(error) ? 'refused' : 'kept', error }
    }
  }

  private store() {
    const write = () =>
      this.storage.setItemAsync(this.rules.key, JSON.stringify(this.entries)).catch(() => {})
    this.stored = new Promise((resolve) => {
      // Not before the entries of the last run have been read: they would be overwritten.
      this.storage.onceInitialized(() => void write().then(resolve))
    })
  }
}

function isAnswer(error: unknown) {
  if (!(error instanceof HttpFailure)) {
    reportCaught(error, 'A change could not be made ready for the server')
    return true
  }
  const { status = 0 } = error
  const asksForPatience = status === 408 || status === 429
  return status >= 400 && status < 500 && !asksForPatience
}
