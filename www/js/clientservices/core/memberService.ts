import { Service, service } from '../../foundation/reactive.ts'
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
  /** What the store holds, by field: to compress and encrypt it all for every user context takes too long. */
  private readonly storedTexts = new Map<string, string>()

  async initFromLocalStorage() {
    await Promise.all(
      [...this.storageKeys].map(async ([field, key]) => {
        const value = await storedRecord(key)
        if (value === undefined) return
        Object.assign(this, { [field]: value })
        this.storedTexts.set(field, JSON.stringify(value))
      }),
    )
  }

  logout() {
    this.storedTexts.clear()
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
    const text = JSON.stringify(value ?? null)
    if (text === this.storedTexts.get(field)) return
    this.storedTexts.set(field, text)
    if (text === 'null') this.storage.removeItem(key)
    else this.storage.setItem(key, text)
  }
}
