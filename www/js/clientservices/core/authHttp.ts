import { Service, service } from '../../foundation/reactive.ts'
import { device } from '../../platform/device.ts'
import { Environment } from './environmentService.ts'
import { Http, type RequestConfig } from './http.ts'
import type { HeaderGetter } from './httpReply.ts'
import { TokenService } from './tokenService.ts'

/** Sends requests on the signed-in member's behalf. */
export class AuthHttp extends Service {
  private readonly environment = service(Environment)
  private readonly http = service(Http)
  private readonly tokens = service(TokenService)
  private timezone?: string

  get<T = unknown>(url: string, config?: RequestConfig) {
    return this.http.get<T>(url, this.tellWithoutToken(url, this.forMember(config)))
  }

  delete<T = unknown>(url: string, config?: RequestConfig) {
    return this.http.delete<T>(url, this.tellWithoutToken(url, this.forMember(config)))
  }

  post<T = unknown>(url: string, body?: unknown, config?: RequestConfig) {
    return this.http.post<T>(url, body, this.forMember(config))
  }

  put<T = unknown>(url: string, body?: unknown, config?: RequestConfig) {
    return this.http.put<T>(url, body, this.forMember(config))
  }

  /** Takes a renewed token from a reply's headers. */
  update(headers: HeaderGetter) {
    this.http.renewToken(headers)
  }

  /** An IANA zone name, sent with every later request. */
  setActiveTimezone(timezone: string) {
    this.timezone = timezone
  }

  addPlatform(config: RequestConfig) {
    config.headers = { ...config.headers, Platform: device.info?.platform.toLowerCase() }
  }

  addTimezone(config: RequestConfig) {
    config.headers = { ...config.headers, TimezoneLocale: this.timezone }
  }

  private forMember(config: RequestConfig = {}) {
    config.headers = { ...config.headers, Session: this.tokens.getToken() }
    this.addPlatform(config)
    this.addTimezone(config)
    config.withCredentials = true
    config.forMember = true
    return config
  }

  /** Shows a developer in the browser what is asked before the sign-in: it is not sent. */
  private tellWithoutToken(url: string, config: RequestConfig) {
    if (this.environment.isWebDebug() && !this.tokens.hasToken()) {
      const report = { msg: 'Missing token for auth protected endpoint', url: this.http.addressOf(url) }
      this.http.post('/support/jserror', report).error(() => {})
    }
    return config
  }
}
