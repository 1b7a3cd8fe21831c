import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { GeneralService } from '../core/generalService.ts'
import { MemberService, type ContextParts } from '../core/memberService.ts'
import { OfflineQueues } from '../core/offlineQueue/offlineQueues.ts'
import { TokenService } from '../core/tokenService.ts'
import { DeviceSecurityService } from '../memberSession/deviceSecurityService.ts'
import { RecentChanges } from '../memberSession/recentChanges.ts'
import type { SplitTestContext } from '../memberSession/userContext.ts'
import { ACCOUNT_ROLES, type AccountRole, type AccountUser, type User } from './accountUser.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    'event:accountUserSet': undefined
  }
}

/** Who is signed in. */
export class AccountService extends MemberService {
  private readonly tokens = service(TokenService)
  private readonly security = service(DeviceSecurityService)

  accountUser: AccountUser = this.stored('accountUser', () => ({}))
  splitTestContext: SplitTestContext = this.stored('splitTestContext', () => ({}))
  /** The fields that the member has changed. */
  readonly changes = new RecentChanges<keyof User>()

  protected override readonly contextParts: ContextParts = {
    splitTestContext: { form: {}, take: (context) => this.setSplitTestContext(context) },
  }

  override async initFromLocalStorage() {
    await super.initFromLocalStorage()
    await service(OfflineQueues).open()
  }

  /**
   * Answers whether the account may be used on this phone. When not, the session is already over, and the
   * rest of the user context must not be handed out.
   */
  async setAccountUser(accountUser: AccountUser): Promise<boolean> {
    this.accountUser = this.underChanges(accountUser)
    this.store('accountUser')
    broadcast('event:accountUserSet')
    // Before the rest of the user context: what still waits lies over it.
    await service(OfflineQueues).open()
    return this.security.checkSecureStorage()
  }

  isLoggedIn() {
    return this.accountUser.user !== undefined && this.tokens.hasToken()
  }

  getAccountUser() {
    return this.accountUser
  }

  getUserId() {
    return this.accountUser.userId
  }

  getUserNames() {
    return { first: this.accountUser.account?.firstName, last: this.accountUser.account?.lastName }
  }

  /** From calendar day to calendar day. */
  getDaysSinceSignup() {
    const { user } = this.accountUser
    if (!user) return 0
    const general = service(GeneralService)
    const day = (date: Date) => Date.parse(general.getDayString(date))
    return general.getDifferenceInDays(day(new Date(user.createdAtStr)), day(new Date()))
  }

  setSplitTestContext(context?: SplitTestContext) {
    this.splitTestContext = context ?? {}
    this.store('splitTestContext')
  }

  getSplitTestContext() {
    return this.splitTestContext
  }

  hasRole(role: AccountRole) {
    return this.accountUser.user?.roles?.includes(role) ?? false
  }

  isAdmin() {
    return this.hasRole(ACCOUNT_ROLES.ADMIN)
  }

  isPractitioner() {
    return this.hasRole(ACCOUNT_ROLES.PRACTITIONER)
  }

  isCoach() {
    return this.hasRole(ACCOUNT_ROLES.COACH)
  }

  isClinicianScheduler() {
    return this.hasRole(ACCOUNT_ROLES.CLINICIAN_SCHEDULER)
  }

  isBackendCoach() {
    return this.hasRole(ACCOUNT_ROLES.BACKEND_COACH)
  }

  isCoachManager() {
    return this.hasRole(ACCOUNT_ROLES.COACH_MANAGER)
  }

  isAnyCoach() {
    return this.getExactCoachRole() !== undefined
  }

  isAnyClinician() {
    return this.isClinicianScheduler() || this.isPractitioner()
  }

  getExactCoachRole() {
    const { COACH, COACH_MANAGER, BACKEND_COACH } = ACCOUNT_ROLES
    return [COACH, COACH_MANAGER, BACKEND_COACH].find((role) => this.hasRole(role))
  }

  /** Whether the account holds protected health information. */
  isPHI() {
    return this.accountUser.user?.phi ?? false
  }

  /** What the member has changed. */
  changeUser(changes: Partial<User>) {
    this.changes.note(...(Object.keys(changes) as (keyof User)[]))
    this.holdUser(changes)
  }

  /** In memory and in the store. */
  holdUser(changes: Partial<User>) {
    if (!this.accountUser.user) return
    Object.assign(this.accountUser.user, changes)
    this.store('accountUser')
  }

  /** The server's record under what the member has changed meanwhile, with the passcode as the phone keeps it. */
  private underChanges(accountUser: AccountUser): AccountUser {
    const { user } = accountUser
    if (!user) return accountUser
    const held = this.accountUser.user?.id === user.id ? this.accountUser.user : undefined
    const changed = new Set<string>(this.changes.latest)
    const changes = Object.entries(held ?? {}).filter(([field]) => changed.has(field))
    const passcode = this.security.takePasscode(user, held)
    return { ...accountUser, user: { ...user, ...Object.fromEntries(changes), passcode } }
  }
}
