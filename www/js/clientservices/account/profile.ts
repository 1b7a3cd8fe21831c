import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { AnalyticsService } from '../core/analyticsService.ts'
import { tellFailure } from '../core/tellFailure.ts'
import { OverlayService } from '../shell/overlayService.ts'
import type { PersonalDetails, User } from './accountUser.ts'
import { getAvatarCharacter, getPostAvatar } from './avatars.ts'
import { AccountLocale } from './locale.ts'

export type PublicUser = Pick<User, 'id' | 'publicName' | 'avatar' | 'hollbrin'>

/** What the member tells about themselves: names, addresses, numbers. */
export abstract class AccountProfile extends AccountLocale {
  protected readonly overlays = service(OverlayService)
  protected readonly analytics = service(AnalyticsService)

  readonly getAvatarCharacter = getAvatarCharacter
  readonly getPostAvatar = getPostAvatar

  async setNickname(name: string) {
    await this.authHttp.post('/account/name', name)
    this.changeUser({ name })
  }

  /** The caller takes the name over once the server has accepted it. */
  setPublicNickname(publicName: string) {
    return this.authHttp.post('/account/publicName', publicName)
  }

  updateLocalPublicNickname(publicName: string) {
    this.changeUser({ publicName })
  }

  /** Shows at once. */
  setAvatar(avatar: string) {
    this.changeUser({ avatar })
    const request = this.authHttp.post('/account/avatar', avatar)
    return request.success(() => this.changes.note('avatar'))
  }

  async setEmailAddress(email: string) {
    await this.authHttp.post('/account/email', email)
    this.changeUser({ email, emailVerifiedAt: null })
  }

  isEmailValidated() {
    return !!this.accountUser.user?.emailVerifiedAt
  }

  checkRemoteEmailValidation() {
    return this.authHttp.get<{ validated: boolean }>('/account/isEmailValidated')
  }

  /** With the reference that the link in the e-mail carries. */
  validateEmail(ref: string) {
    return this.authHttp.post('/validateEmail', { ref })
  }

  /** Rejects, after it has told the member, when the e-mail could not be sent. */
  async resendValidationEmail() {
    if (this.isEmailValidated()) return
    try {
      await this.authHttp.post('/account/sendValidateEmail')
      void this.overlays.showAlert(t('VALIDATION_EMAIL_SENT'))
    } catch (error) {
      tellFailure(error, t('GENERIC_ERROR'))
      throw error
    }
  }

  /** Codes go to the e-mail address until the new number is confirmed. */
  async setPhoneNumber(phone: string) {
    const { data } = await this.authHttp.post('/account/phone', { phone })
    const twoFactor = this.accountUser.user?.twoFactor
    this.changeUser({ phone, phoneVerifiedAt: null, twoFactor: twoFactor === 'sms' ? 'email' : twoFactor })
    return data
  }

  async validatePhoneNumber(phoneVerificationCode: number) {
    const { data } = await this.authHttp.post('/account/validatePhone', {
      phoneVerificationCode,
    })
    this.changeUser({ twoFactor: 'sms' })
    return data
  }

  updateAccountAboutDetails(details: Omit<PersonalDetails, 'id' | 'birthDate'> & { birthDate: Date }) {
    const { firstName, lastName, birthDate, gender, phone, location } = details
    const about = { firstName, lastName, birthDate: birthDate.getTime(), gender, phone, location }
    return this.authHttp.put('/account/about', about)
  }

  getGenders() {
    return this.authHttp.get<{ genderKey: string; genderLabel: string }[]>('/account/genders')
  }

  getPublicUser(userId: number) {
    return this.authHttp.get<PublicUser>('/account/publicUser', { params: { userId } })
  }

  saveUserLocation(country: string, state?: string) {
    return this.authHttp.post('/location/account', { country, state })
  }

  /** Once a practitioner is connected. The device must then be a secure one. */
  markAsPHIAccount() {
    this.changeUser({ phi: true })
    this.analytics.disable()
  }
}
