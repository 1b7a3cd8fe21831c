import { reportWithoutContent } from '../../foundation/errors.ts'
import { broadcast } from '../../foundation/events.ts'
import { madeServices, service } from '../../foundation/reactive.ts'
import { AccountService } from '../account/accountService.ts'
import { MultiFactorAuthService } from '../account/multiFactorAuthService.ts'
import { MemberService } from '../core/memberService.ts'
import { NotificationService } from '../core/notificationService.ts'
import { TokenService } from '../core/tokenService.ts'
import { startServices } from './startServices.ts'
import type { UserContext } from './userContext.ts'
import { UserContexts } from './userContexts.ts'

/** Hands every service its part of a user context: after a fetch, a sign-in and a sign-up. */
export async function initializeUserContext(
  context: UserContext,
  onAccountCreation = false,
  onAccountSignIn = false,
) {
  const contexts = service(UserContexts)
  const tokens = service(TokenService)
  const { session } = tokens

  if (!contexts.putInForce(context)) return
  await service(AccountService).setAccountUser(context.accountUser)
  // The phone may be too insecure for this account, or the member may have signed out during the check.
  if (session !== tokens.session || !contexts.putInForce(context)) return

  const owners = new Set([
    ...startServices(),
    ...madeServices().filter((one) => one instanceof MemberService),
  ])
  contexts.hold(context)
  for (const owner of owners) owner.takeParts(context)
  service(MultiFactorAuthService).promptForMFA(onAccountCreation, onAccountSignIn)
  void alone('reminders', () => service(NotificationService).cancelOnboardingReminders())
  void alone('daily reminders', () =>
    service(NotificationService).keepDailyRemindersOf(context.accountUser.userId!),
  )
  broadcast('event:userContextInitialized', { creatingAccount: onAccountCreation })
}

async function alone(what: string, run: () => unknown) {
  try {
    await run()
  } catch (error) {
    reportWithoutContent(error, `The ${what} of the user context cannot be used`)
  }
}
