import type { TwoFactor } from '../account/accountUser.ts'
import { MemberService } from '../core/memberService.ts'

/** The code that a sign-in asks for, and where it went. */
export interface SentCode {
  email: string
  twoFactor: Exclude<TwoFactor, 'off'>
  /** The last digits of the number, for one by text message. */
  phone?: string
}

/** The server takes a code for so long. */
export const CODE_LIFETIME = 10 * 60 * 1000

/** Phones may end the app while its member reads the code in another one: the next start asks for it again. */
export class AwaitedCode extends MemberService {
  sent?: SentCode & { at: number } = this.stored('sent', () => undefined, 'signInCode')

  /** Whenever one goes out. A session that begins forgets it, as all that was before. */
  note({ email, twoFactor, phone }: SentCode) {
    this.sent = { email, twoFactor, phone, at: Date.now() }
    this.store('sent')
  }

  /** What the server would still take. */
  async find(): Promise<SentCode | undefined> {
    await this.whenRead
    if (this.sent && Date.now() - this.sent.at >= CODE_LIFETIME) this.forget()
    return this.sent
  }

  forget() {
    this.sent = undefined
    this.store('sent')
  }
}
