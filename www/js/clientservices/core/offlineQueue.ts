import { toRaw } from 'vue'
import { reportCaught } from '../../foundation/errors.ts'
import { on } from '../../foundation/events.ts'
import { Reactive, service } from '../../foundation/reactive.ts'
import { AccountService } from '../account/accountService.ts'
import { Environment } from './environmentService.ts'
import { HttpFailure } from './httpReply.ts'
import { OfflineQueues } from './offlineQueues.ts'
import { StorageService } from './storageService.ts'
import { storedRecord } from './storedRecord.ts'

/**
 * What became of a change: the server has it, the phone keeps it and sends it later, the server will not take
 * it, or (`unsaved`) it could neither be sent nor stored, and is lost when the app ends now.
 */
export type Outcome = 'delivered' | 'kept' | 'refused' | 'unsaved'

/** Never empty. */
export type Entries<Entry> = [Entry, ...Entry[]]

export interface QueueRules<Entry, Reply = unknown> {
  /** Under which the entries are stored. */
  key: string
  /**
   * What the entry is about: the id of a record, or several when it touches several. Entries about the same
   * thing reach the server in their order; the others do not wait for one that the server cannot take.
   */
  about(entry: Entry): string | string[]
  /**
   * One request with the oldest entry or, when they go together, with all that wait. `areNew` tells that none
   * of them has waited for a network, and the member may be looking at them.
   */
  send(entries: Entries<Entry>, areNew: boolean): Promise<Reply>
  together?: boolean
  /** What else follows when the server has taken them. Not called after a sign-out. */
  delivered?(reply: Reply, entries: Entries<Entry>): void
  /**
   * Takes the change back and tells the member, who may be anywhere by now. With `keep`, for what nobody
   * should have to write again, the entry stays and is sent once more after the next start.
   */
  refused: 'keep' | ((entry: Entry, error: unknown) => void)
}

interface Item<Entry> {
  entry: Entry
  isNew: boolean
  /** Nobody waits any more for an entry of an earlier run. */
  tell?: (outcome: Outcome) => void
}

const RETRY_AFTER = 30_000

/**
 * Brings the member's changes to the server, in their order, however long the network takes. An entry is
 * stored before it is sent and leaves only when the server has answered it. So when a reply gets lost, the
 * server receives the entry twice, but never after a later one: a value that is set ends up right. An entry
 * that adds something carries an id made on the phone, by which the server knows it again.
 */
export class OfflineQueue<Entry, Reply = unknown> extends Reactive {
  private readonly account = service(AccountService)
  private readonly environment = service(Environment)
  private readonly storage = service(StorageService)
  private readonly rules: QueueRules<Entry, Reply>
  private items: Item<Entry>[] = []
  private isSending = false
  private isWanted = false
  private stored = Promise.resolve()
  private retry?: ReturnType<typeof setTimeout>
  /** Grows at sign-out: a reply to an earlier member's request changes nothing. */
  private member = 0

  constructor(rules: QueueRules<Entry, Reply>) {
    super()
    this.rules = rules
    service(OfflineQueues).register(this)
    on('event:online', () => void this.send())
    on('event:userContextInitialized', () => void this.send())
  }

  /** All that wait, oldest first: to be laid over what the server sends. Change them with `change` only. */
  get entries(): readonly Entry[] {
    return this.items.map(({ entry }) => entry)
  }

  /** Nothing is left that the server could take now. */
  get isSent() {
    return this.items.length === 0
  }

  /** Answers as soon as it is known what becomes of the entry. Never rejects. */
  add(entry: Entry): Promise<Outcome> {
    return new Promise((tell) => {
      this.items.push({ entry, tell, isNew: this.canSend() })
      this.store()
      void this.send()
    })
  }

  /** Changes the newest waiting entry that fits; answers nothing when there is none. */
  change(fits: (entry: Entry) => boolean, changes: Partial<Entry>): Promise<Outcome> | undefined {
    const index = this.items.findLastIndex(({ entry }) => fits(entry))
    const item = this.items[index]
    if (!item) return undefined
    return new Promise((tell) => {
      this.items[index] = { ...item, entry: { ...item.entry, ...changes }, tell }
      this.store()
      void this.send()
    })
  }

  /** Takes back every waiting entry that fits. Answers whether there was one. */
  remove(fits: (entry: Entry) => boolean) {
    const others = this.items.filter(({ entry }) => !fits(entry))
    const isFound = others.length < this.items.length
    this.items = others
    if (isFound) this.store()
    return isFound
  }

  /** With the start-up reads. */
  async restore() {
    const entries = (await storedRecord<Entry[]>(this.rules.key)) ?? []
    this.items.unshift(...entries.map((entry) => ({ entry, isNew: false })))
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
      if (sent.length === 0) break
      const entries = sent.map(({ entry }) => entry) as Entries<Entry>
      const areNew = sent.every(({ isNew }) => isNew)
      const { outcome, error, reply } = await this.attempt(entries, areNew)
      if (member !== this.member) return
      for (const item of sent) item.isNew = false
      if (outcome === 'kept') continue
      this.isWanted = true
      if (outcome === 'delivered') this.rules.delivered?.(reply as Reply, entries)
      // What was changed meanwhile is sent again.
      const done = new Set(entries.map(toRaw))
      this.items = this.items.filter(({ entry }) => !done.has(toRaw(entry)))
      this.store()
      const { refused } = this.rules
      // Apart from this run, which a fault in there must not stop.
      if (outcome === 'refused' && refused !== 'keep') {
        queueMicrotask(() => entries.forEach((entry) => refused(entry, error)))
      }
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

  private async attempt(
    entries: Entries<Entry>,
    areNew: boolean,
  ): Promise<{ outcome: Outcome; error?: unknown; reply?: Reply }> {
    try {
      return { outcome: 'delivered', reply: await this.rules.send(entries, areNew) }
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
