import { broadcast, on, once } from '../../foundation/events.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { AccountService } from '../account/accountService.ts'
import { AuthHttp } from '../core/authHttp.ts'
import type { HeaderGetter } from '../core/httpReply.ts'
import { StorageService } from '../core/storageService.ts'
import { TokenService } from '../core/tokenService.ts'
import { DeviceService } from './deviceService.ts'
import type { UserContext } from './userContext.ts'
import { UserContexts } from './userContexts.ts'

const RETRY_AFTER = 30_000

/** Fetches what the server knows of the member, again and again until it has come. */
export class UserContextService extends Service {
  private readonly account = service(AccountService)
  private readonly authHttp = service(AuthHttp)
  private readonly device = service(DeviceService)
  private readonly storage = service(StorageService)
  private readonly tokens = service(TokenService)

  /** One has been handed out in this run. A sign-out does not change that. */
  retrievedUserContext = false
  private retry?: ReturnType<typeof setTimeout>

  constructor() {
    super()
    once('event:userContextInitialized', () => (this.retrievedUserContext = true))
    on('event:online', () => this.askForMissingContext())
  }

  async findUserContext(): Promise<UserContext> {
    const request = ++service(UserContexts).asked
    try {
      const { data } = await this.authHttp.post<UserContext | undefined>(
        '/account/context',
        this.device.deviceInfo,
      )
      // A proxy or the sign-in page of a hotel answers with success too.
      if (!data?.accountUser?.user) throw new Error('The answer is no user context')
      return { ...data, request }
    } catch (error) {
      this.askAgainLater()
      throw error
    }
  }

  /** Takes the session of a sign-in and fetches what belongs to it. */
  async updateTokenAndGetContext(headers: HeaderGetter) {
    this.authHttp.update(headers)
    return this.findUserContext()
  }

  onceUserContextInitialized(run: () => void) {
    if (this.retrievedUserContext) run()
    else once('event:userContextInitialized', run)
  }

  private askAgainLater() {
    clearTimeout(this.retry)
    this.retry = setTimeout(() => this.askForMissingContext(), RETRY_AFTER)
  }

  /** Without one, Home has neither name nor tabs, and nothing that waits is sent. */
  private askForMissingContext() {
    const isMissing = this.tokens.hasToken() && !(this.retrievedUserContext && this.account.isLoggedIn())
    if (isMissing && this.storage.isInitComplete()) broadcast('event:userContextRefreshRequest')
  }
}
