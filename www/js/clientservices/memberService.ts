import { Service, service } from '../foundation/reactive.ts'
import { StorageService } from './storageService.ts'
import { storedRecord } from './storedRecord.ts'

/**
 * Holds a part of what the app knows of the signed-in member. Each field is declared once, with what it is
 * while nobody is signed in:
 *
 *     accountGoals: Goal[] = this.stored('accountGoals', () => [])    outlives a restart
 *     todaysActions: DayAction[] = this.held('todaysActions', () => [])    does not
 *
 * The start of the app reads the stored ones back, and a sign-out empties them all.
 */
export abstract class MemberService extends Service {
  protected readonly storage = service(StorageService)
  private readonly emptyFields = new Map<string, () => unknown>()
  private readonly storageKeys = new Map<string, string>()

  async initFromLocalStorage() {
    await Promise.all(
      [...this.storageKeys].map(async ([field, key]) => {
        const value = await storedRecord(key)
        if (value !== undefined) Object.assign(this, { [field]: value })
      }),
    )
  }

  logout() {
    for (const [field, empty] of this.emptyFields) Object.assign(this, { [field]: empty() })
  }

  protected held<T>(field: keyof this & string, empty: () => T): T {
    this.emptyFields.set(field, empty)
    return empty()
  }

  protected stored<T>(field: keyof this & string, empty: () => T, key: string = field): T {
    this.storageKeys.set(field, key)
    return this.held(field, empty)
  }

  /** After each change of a stored field, also of something inside it. */
  protected store(field: keyof this & string, value: unknown = this[field]) {
    const key = this.storageKeys.get(field)!
    if (value === undefined || value === null) this.storage.removeItem(key)
    else this.storage.setItem(key, JSON.stringify(value))
  }
}
