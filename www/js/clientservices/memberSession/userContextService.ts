import { broadcast, on, once } from '../../foundation/events.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { Environment } from '../core/environmentService.ts'
import type { HeaderGetter } from '../core/httpReply.ts'
import { StorageService } from '../core/storageService.ts'
import { TokenService } from '../core/tokenService.ts'
import { DeviceService } from './deviceService.ts'
import type { UserContext } from './userContext.ts'
import { UserContexts } from './userContexts.ts'

const RETRY_AFTER = 30_000

/** Fetches what the server knows of the member, again and again until the latest has come. */
export class UserContextService extends Service {
  private readonly authHttp = service(AuthHttp)
  private readonly contexts = service(UserContexts)
  private readonly device = service(DeviceService)
  private readonly environment = service(Environment)
  private readonly storage = service(StorageService)
  private readonly tokens = service(TokenService)

  /** One has been handed out in this run. A sign-out does not change that. */
  retrievedUserContext = false
  /** The latest request that has failed. */
  private failed = 0
  private retry?: ReturnType<typeof setTimeout>

  constructor() {
    super()
    once('event:userContextInitialized', () => (this.retrievedUserContext = true))
    on('event:online', () => this.askAgain())
  }

  async findUserContext(): Promise<UserContext> {
    const request = ++this.contexts.asked
    try {
      const { data } = await this.authHttp.post<UserContext | undefined>(
        '/account/context',
        this.device.deviceInfo,
      )
      // A proxy or the sign-in page of a hotel answers with success too.
      if (!data?.accountUser?.user) throw new Error('The answer is no user context')
      return { ...data, request }
    } catch (error) {
      this.failed = Math.max(this.failed, request)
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
    this.retry = setTimeout(() => this.askAgain(), RETRY_AFTER)
  }

  /** Without any, Home has neither name nor tabs; with an old one, what was just booked or moved does not show. */
  private askAgain() {
    const isBehind = !this.retrievedUserContext || this.failed > this.contexts.inForce
    const canAsk = this.tokens.hasToken() && this.storage.isInitComplete() && this.environment.isOnline()
    if (isBehind && canAsk) broadcast('event:userContextRefreshRequest')
  }
}
