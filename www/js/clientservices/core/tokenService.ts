import { Service, service } from '../../foundation/reactive.ts'
import { StorageService } from './storageService.ts'

const KEY = 'token'
const READS = 5

/** Holds the server's token of the signed-in member. */
export class Token extends Service {
  private token?: string

  setToken(token?: string) {
    this.token = token
  }

  getToken() {
    return this.token
  }

  hasToken() {
    return !!this.token
  }
}

/** Keeps the session token across restarts. */
export class TokenService extends Service {
  private readonly token = service(Token)
  private readonly storage = service(StorageService)
  /**
   * Counts the sessions of this run. Whoever waits for something on a member's behalf compares it with the
   * number from before the wait, and drops the result when the session is over.
   */
  session = 1

  async initFromLocalStorage() {
    for (let readsLeft = READS; readsLeft > 0; readsLeft--) {
      try {
        const stored = await this.storage.getItemAsync(KEY, {
          // The last read lets the start go on without a token.
          preventRetrievalFailureRecording: readsLeft > 1,
        })
        if (stored) this.token.setToken(stored)
        return
      } catch {
        // The storage has told of it.
      }
    }
  }

  getToken() {
    return this.token.getToken()
  }

  hasToken() {
    return this.token.hasToken()
  }

  update(token: string) {
    this.token.setToken(token)
    this.storage.setItem(KEY, token)
  }

  /** Ends the session: replies to what was sent before change nothing any more. */
  clear() {
    this.session++
    this.token.setToken()
    this.storage.removeItem(KEY)
  }
}
