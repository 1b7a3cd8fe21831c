import { broadcast } from '../../foundation/events.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { Environment } from './environmentService.ts'
import { exchange, noReply, type Exchange } from './httpExchange.ts'
import { HttpFailure, pendingReply, type HeaderGetter, type HttpReply } from './httpReply.ts'
import { TokenService } from './tokenService.ts'

type Param = string | number | boolean | null | undefined

export interface RequestConfig {
  /** A header without a value is not sent. */
  headers?: Record<string, string | undefined>
  /** The query. A list repeats its name; what has no value is left out. */
  params?: Record<string, Param | Param[]>
  /** Milliseconds, or a promise whose fulfilment cancels the request. Without one, a minute. */
  timeout?: number | Promise<unknown>
  /** Cookies are sent and accepted. */
  withCredentials?: boolean
  /** Without one, the reply says what it is. With `json`, anything else counts as no reply. */
  responseType?: 'json' | 'text' | 'blob'
  /** The reply is of no use once the member has signed out: it then fails as stale. */
  forMember?: boolean
  /**
   * What the request sets, such as `like of post 5`: sent twice, it does no harm. Without an answer, `AuthHttp` sends
   * it once more. Once a later request has set the same, it fails as stale, whatever the reason.
   */
  sets?: string
  /** A successful reply with a token begins a session of its own; with others it renews that of the member. */
  startsSession?: boolean
  /** Set by the client. */
  method?: string
  /** Set by the client. */
  url?: string
  /** Set by the client when no reply came within its own minute. */
  timedOut?: boolean
}

/** The client that every request goes through. A path, such as `/account/login`, is one of the app's server. */
export class Http extends Service {
  private readonly environment = service(Environment)
  private readonly tokens = service(TokenService)

  get<T = unknown>(url: string, config?: RequestConfig) {
    return this.request<T>('GET', url, undefined, config)
  }

  delete<T = unknown>(url: string, config?: RequestConfig) {
    return this.request<T>('DELETE', url, undefined, config)
  }

  post<T = unknown>(url: string, body?: unknown, config?: RequestConfig) {
    return this.request<T>('POST', url, body, config)
  }

  put<T = unknown>(url: string, body?: unknown, config?: RequestConfig) {
    return this.request<T>('PUT', url, body, config)
  }

  addressOf(url: string) {
    return url.startsWith('/') ? this.environment.serverURL + url : url
  }

  /** Takes a renewed token from a reply's headers. */
  renewToken(headers: HeaderGetter) {
    const token = tokenIn(headers)
    if (token) this.tokens.update(token)
  }

  /** Not when the server asks for a code first: that reply has no token. */
  private startSession(headers: HeaderGetter) {
    if (tokenIn(headers)) broadcast('event:sessionStarts')
    this.renewToken(headers)
  }

  private request<T>(method: string, url: string, body: unknown, config: RequestConfig = {}) {
    config.method = method
    config.url = this.addressOf(url)
    config.timedOut = false
    config.headers = { 'App-Version': this.environment.getAppVersion(), ...config.headers }
    return pendingReply(this.settle<T>(body, config))
  }

  private async settle<T>(body: unknown, config: RequestConfig): Promise<HttpReply<T>> {
    const { session } = this.tokens
    const isOver = () => session !== this.tokens.session
    const hadToken = this.tokens.hasToken()
    // What still follows from the last steps of a member who has signed out ends here.
    if (config.forMember && !hadToken) throw new HttpFailure(noReply(config), true)
    if (config.forMember && this.tokens.isRenewedElsewhere) {
      await this.tokens.takeRenewed()
      // After a sign-out, what was on its way before goes with the token that it had.
      if (!isOver()) config.headers!.Session = this.tokens.getToken()
    }

    const reply = await exchange<T>(body, config)
    const isLast = reply.isSuccess && !!reply.headers('Session-Invalidated')
    if (!isOver()) this.endSessionOn(reply, hadToken)
    // Of a sign-in that was given up: whoever has signed in since stays.
    const isLate = !!config.startsSession && this.tokens.hasToken()
    const isStale = isOver() && (!!config.forMember || isLate)
    if (reply.isSuccess && config.startsSession && !isStale) this.startSession(reply.headers)
    // The caller first: what the server has taken with it is not to be sent again.
    else if (isLast) setTimeout(() => isOver() || broadcast('event:loginRequired', { isExpired: true }))
    else if (reply.isSuccess && !isOver()) this.renewToken(reply.headers)

    if (reply.isSuccess && !isStale) return reply
    throw new HttpFailure(reply, isStale)
  }

  private endSessionOn(reply: Exchange<unknown>, hadToken: boolean) {
    const attemptedLogin = reply.config.url!.endsWith('/login')
    // Without a session there is none to end, and the member may be in the middle of signing in.
    if (reply.status === 401 && (hadToken || attemptedLogin)) {
      broadcast('event:loginRequired', { attemptedLogin, isExpired: !attemptedLogin })
    }
  }
}

/** Two pairs, name=token;name=expiry, of which only the token counts. */
function tokenIn(headers: HeaderGetter) {
  return headers('Session')?.split(';')[0]?.split('=')[1]
}
