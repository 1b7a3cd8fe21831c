import { service } from '../../foundation/reactive.ts'
import { device } from '../../platform/device.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { Http, type RequestConfig } from '../core/http.ts'
import type { HeaderGetter } from '../core/httpReply.ts'
import { UserContexts } from '../session/userContexts.ts'
import type { TwoFactor } from './accountUser.ts'
import { twoFactorModal, updatePasswordModal } from './modals.ts'
import { evalPassword } from './passwordRules.ts'
import { AccountRequests } from './requests.ts'
import type { UserContext } from './userContext.ts'

/** Either asks for a code, or the reply's headers carry a session already. */
export interface SignInAnswer {
  twoFactor?: TwoFactor
  /** The last digits of the number that the code went to. */
  phone?: string
}

const HOUR = 60 * 60 * 1000
/** Goes when a session begins, with all that the plain store holds. */
const SIGN_UP_ID = 'sign_up_id'

/** The ways into an account: sign-up, sign-in, codes and passwords. */
export abstract class AccountSignIn extends AccountRequests {
  private readonly http = service(Http)

  /** Ask for a code before they let a member in. */
  readonly TWO_FACTOR_TYPES: readonly unknown[] = ['email', 'sms']
  readonly evalPassword = evalPassword

  /** Typed during onboarding; offered when the member enrols for codes by SMS. */
  onboardingPhoneNumber?: string
  isCreatingAccount = false
  private loginTimeout = Number(plainStore.get('loginTimeout')) || HOUR

  createAccount(email: string, password: string, name: string, referralCode?: string, groupCode?: string) {
    const config: RequestConfig = { withCredentials: true, startsSession: true }
    this.authHttp.addTimezone(config)
    this.authHttp.addPlatform(config)
    const body = {
      email,
      password,
      name,
      lang: this.getLocale(),
      joinGroupCode: groupCode,
      preventDefaultHabits: false,
      referralCode: referralCode || undefined,
      ...this.getDeviceInfo(),
      signUpId: signUpId(),
    }
    return this.http.post<UserContext>('/account/createV2', body, config)
  }

  /** With an e-mail address and a password first; then, where the answer asks for one, with the code alone. */
  login(email: string, password: string | null, verificationCode?: number, loginTimeout?: number) {
    if (loginTimeout) this.setLoginTimeout(loginTimeout)
    const body = { email, password, verificationCode, loginTimeout, ...this.getDeviceInfo() }
    const config = { ...this.getRequestConfig(), startsSession: true }
    return this.http.post<SignInAnswer>('/account/login', body, config)
  }

  /** Takes the session of a sign-in and fetches what belongs to it. */
  async updateTokenAndGetContext(headers: HeaderGetter) {
    this.updateToken(headers)
    return this.findUserContext()
  }

  updateToken(headers: HeaderGetter) {
    this.authHttp.update(headers)
  }

  async findUserContext(): Promise<UserContext> {
    const request = ++service(UserContexts).asked
    try {
      const { data } = await this.authHttp.post<UserContext | undefined>(
        '/account/context',
        this.getDeviceInfo(),
      )
      // A proxy or the sign-in page of a hotel answers with success too.
      if (!data?.accountUser?.user) throw new Error('The answer is no user context')
      return { ...data, request }
    } catch (error) {
      this.askAgainLater()
      throw error
    }
  }

  /** Asks for the code of a sign-in. Answers the member's user context; rejects when the member gives up. */
  promptFor2FA(email: string, twoFactor: 'email' | 'sms', phone?: string) {
    return twoFactorModal.open({ email, twoFactor, phone })
  }

  resendVerificationCode(email: string) {
    return this.http.post('/account/resendVerificationCode', { email }, this.getRequestConfig())
  }

  resendVerificationCodeForPhoneValidation(email: string) {
    return this.http.post('/account/validatePhone/resendVerificationCode', { email }, this.getRequestConfig())
  }

  setOnboardingPhoneNumber(phone: string) {
    this.onboardingPhoneNumber = phone
  }

  resetPassword(email: string) {
    return this.http.post('/account/requestPasswordReset', email)
  }

  changePassword(currentPassword: string, newPassword: string) {
    return this.authHttp.post('/account/changePassword', { currentPassword, newPassword })
  }

  requiresPasswordChange() {
    return this.accountUser.passwordChangeRequired ?? false
  }

  /** Forced: without a way to close it but to choose a new password. */
  showUpdatePasswordModal(force = false) {
    return updatePasswordModal.open({ force })
  }

  /** With an argument, sets the flag first. */
  creatingAccount(isCreating = this.isCreatingAccount) {
    this.isCreatingAccount = isCreating
    return isCreating
  }

  setLoginTimeout(milliseconds: number) {
    this.loginTimeout = milliseconds
    plainStore.set('loginTimeout', String(milliseconds))
  }

  getLoginTimeout() {
    return this.loginTimeout
  }

  /** For requests without a session. The zone goes with them only when the member has chosen one. */
  getRequestConfig(): RequestConfig {
    const TimezoneLocale = this.getUserPreference('preferred_timezone')
    const config: RequestConfig = { withCredentials: true, headers: { TimezoneLocale } }
    this.authHttp.addPlatform(config)
    return config
  }

  private getDeviceInfo() {
    return device.info ? { ...device.info, appVersion: this.environment.getAppVersion() } : {}
  }
}

/** When the reply to a sign-up gets lost, the server knows the next try by it, also after a restart. */
function signUpId() {
  const id = plainStore.get(SIGN_UP_ID) ?? crypto.randomUUID()
  plainStore.set(SIGN_UP_ID, id)
  return id
}
