import { Reactive, service } from '../../foundation/reactive.ts'
import { UserContexts } from './userContexts.ts'

/**
 * What the server has lately taken from the member: records, or the ids of what was deleted. A user context that
 * was asked for before does not know of it, so its owner lays `latest` over each that comes.
 */
export class RecentChanges<Change> extends Reactive {
  private readonly contexts = service(UserContexts)
  private noted: { change: Change; after: number }[] = []

  /** What the user context in force does not know, oldest first. */
  get latest(): Change[] {
    return this.unknown.map(({ change }) => change)
  }

  private get unknown() {
    return this.noted.filter(({ after }) => after >= this.contexts.inForce)
  }

  /** As soon as the server may know of it; once more when it has answered. */
  note(...changes: readonly Change[]) {
    const after = this.contexts.asked
    this.noted = [...this.unknown, ...changes.map((change) => ({ change, after }))]
  }

  forget(fits: (change: Change) => boolean) {
    this.noted = this.noted.filter(({ change }) => !fits(change))
  }
}
