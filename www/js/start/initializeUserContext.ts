import { AccountService } from '../clientservices/account/accountService.ts'
import type { UserContext } from '../clientservices/account/userContext.ts'
import { UserContexts } from '../clientservices/session/userContexts.ts'
import { MemberService } from '../clientservices/core/memberService.ts'
import { NotificationService } from '../clientservices/core/notificationService.ts'
import { hasForm } from '../clientservices/core/storedRecord.ts'
import { TokenService } from '../clientservices/core/tokenService.ts'
import { reportWithoutContent } from '../foundation/errors.ts'
import { broadcast } from '../foundation/events.ts'
import { madeServices, service } from '../foundation/reactive.ts'
import { startServices } from './startServices.ts'

/** What the account relies on. */
const FORMS: Partial<Record<string, unknown>> = {
  userPreferences: [],
  splitTestContext: {},
  userNotification: {},
  userMessages: [],
  connectionContext: {},
  consentContext: { consents: [] },
  appointmentContext: {},
}

/** Hands every service its part of a user context: after a fetch, a sign-in and a sign-up. */
export async function initializeUserContext(
  context: UserContext,
  onAccountCreation = false,
  onAccountSignIn = false,
) {
  const account = service(AccountService)
  const contexts = service(UserContexts)
  const tokens = service(TokenService)
  const { session } = tokens

  if (!contexts.putInForce(context)) return
  await account.setAccountUser(context.accountUser)
  // The phone may be too insecure for this account, or the member may have signed out during the check.
  if (session !== tokens.session || !contexts.putInForce(context)) return

  const ofAccount: Record<string, () => unknown> = {
    userPreferences: () =>
      account.setUserPreferences(context.userPreferences, onAccountCreation, onAccountSignIn),
    splitTestContext: () => account.setSplitTestContext(context.splitTestContext),
    userNotification: () => account.setUserNotification(context.userNotification),
    userMessages: () => account.setUserAccountNotifications(context.userMessages),
    connectionContext: () => account.setConnectionContext(context.connectionContext),
    consentContext: () => account.setConsentContext(context.consentContext),
    appointmentContext: () => account.setAppointmentContext(context.appointmentContext),
  }
  for (const [part, handOver] of Object.entries(ofAccount)) {
    void alone(part, () => {
      const form = FORMS[part]
      if (!hasForm(context[part as keyof UserContext] ?? form, form)) throw new TypeError()
      return handOver()
    })
  }

  const owners = new Set([
    ...startServices(),
    ...madeServices().filter((one) => one instanceof MemberService),
  ])
  contexts.hold(context)
  for (const owner of owners) owner.takeParts(context)
  void alone('reminders', () => service(NotificationService).cancelOnboardingReminders())
  void alone('daily reminders', () =>
    service(NotificationService).keepDailyRemindersOf(context.accountUser.userId!),
  )
  broadcast('event:userContextInitialized', { creatingAccount: onAccountCreation })
}

/** An owner that fails keeps what it held, and the others get their parts. */
async function alone(part: string, handOver: () => unknown) {
  try {
    await handOver()
  } catch (error) {
    reportWithoutContent(error, `The ${part} of the user context cannot be used`)
  }
}
