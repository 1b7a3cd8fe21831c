import { broadcast, on, once } from '../../foundation/events.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { Environment } from '../core/environmentService.ts'
import { StorageService } from '../core/storageService.ts'
import { TokenService } from '../core/tokenService.ts'
import { RecentChanges } from '../session/recentChanges.ts'
import type { AccountUser, User } from './accountUser.ts'
import type { AppointmentContext, ConnectionContext, Organization } from './careTeam.ts'
import type { SplitTestContext } from './userContext.ts'
import type { AccountMessage, UserNotification } from './userNotification.ts'

const RETRY_AFTER = 30_000

/** The member's own records, each as the last user context or the last run left it. */
export abstract class AccountRecords extends Service {
  protected readonly environment = service(Environment)
  protected readonly authHttp = service(AuthHttp)
  protected readonly storage = service(StorageService)
  protected readonly tokens = service(TokenService)

  accountUser: AccountUser = {}
  splitTestContext: SplitTestContext = {}
  userNotification: UserNotification = {}
  userAccountNotifications: AccountMessage[] = []
  connectionContext: ConnectionContext = {}
  appointmentContext: AppointmentContext = {}
  /** A user context has been handed out in this run. A sign-out does not change that. */
  retrievedUserContext = false
  /** The fields that the member has changed. */
  protected readonly changes = new RecentChanges<keyof User>()
  private retry?: ReturnType<typeof setTimeout>

  constructor() {
    super()
    once('event:userContextInitialized', () => (this.retrievedUserContext = true))
    on('event:online', () => this.askForMissingContext())
  }

  protected askAgainLater() {
    clearTimeout(this.retry)
    this.retry = setTimeout(() => this.askForMissingContext(), RETRY_AFTER)
  }

  /** Without one, Home has neither name nor tabs, and nothing that waits is sent. */
  private askForMissingContext() {
    const isMissing = this.tokens.hasToken() && !(this.retrievedUserContext && this.isLoggedIn())
    if (isMissing && this.storage.isInitComplete()) broadcast('event:userContextRefreshRequest')
  }

  onceUserContextInitialized(run: () => void) {
    if (this.retrievedUserContext) run()
    else once('event:userContextInitialized', run)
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

  setSplitTestContext(context?: SplitTestContext) {
    this.splitTestContext = context ?? {}
    if (context) this.storage.setItem('splitTestContext', JSON.stringify(context))
  }

  getSplitTestContext() {
    return this.splitTestContext
  }

  setUserNotification(notification?: UserNotification) {
    this.userNotification = notification ?? {}
  }

  getUserNotification() {
    return this.userNotification
  }

  getSystemNotification() {
    return this.userNotification.systemNotification
  }

  hasNewDocuments() {
    return this.userNotification.newDocuments ?? false
  }

  setUserAccountNotifications(messages?: AccountMessage[]) {
    this.userAccountNotifications = messages ?? []
  }

  getUserAccountNotifications() {
    return this.userAccountNotifications
  }

  markReadUserAccountNotification(id: number) {
    return this.authHttp.put(`/account/messages/${id}/mark-as-read`)
  }

  setConnectionContext(context?: ConnectionContext) {
    this.connectionContext = context ?? {}
    if (context) this.storage.setItem('connectionContext', JSON.stringify(context))
  }

  getConnectionContext() {
    return this.connectionContext
  }

  getContextOrganizations(): Organization[] {
    const organizations = (this.connectionContext.practitioners ?? []).map(({ organization }) => organization)
    return [...new Map(organizations.map((organization) => [organization.id, organization])).values()]
  }

  getContextOrganizationById(id: number) {
    return this.getContextOrganizations().find((organization) => organization.id === id)
  }

  setAppointmentContext(context?: AppointmentContext) {
    this.appointmentContext = context ?? {}
  }

  getAppointmentContext() {
    return this.appointmentContext
  }

  /** What the member has changed. */
  protected changeUser(changes: Partial<User>) {
    this.changes.note(...(Object.keys(changes) as (keyof User)[]))
    this.holdUser(changes)
  }

  /** In memory and in the store. */
  protected holdUser(changes: Partial<User>) {
    if (!this.accountUser.user) return
    Object.assign(this.accountUser.user, changes)
    this.updateLocalAccountUser()
  }

  protected updateLocalAccountUser() {
    this.storage.setItem('accountUser', JSON.stringify(this.accountUser))
  }
}
