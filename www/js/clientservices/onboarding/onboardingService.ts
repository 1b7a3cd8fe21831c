import { reportCaught } from '../../foundation/errors.ts'
import { on } from '../../foundation/events.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { AccountService } from '../account/accountService.ts'
import { PreferencesService } from '../account/preferencesService.ts'
import { ProfileService } from '../account/profileService.ts'
import { Drafts } from '../core/drafts.ts'
import { OfflineQueue } from '../core/offlineQueue/offlineQueue.ts'
import { GoalsService } from '../goals/goalsService.ts'
import type { OnboardingAnswers } from './answers.ts'

declare module '../core/drafts.ts' {
  interface DraftForms {
    /** Begun while nobody is signed in, it belongs to whoever has that address. */
    signUp: { email: string; answers: OnboardingAnswers }
  }
}

/** What the server gets in requests of its own; the other answers are preferences. */
type Answer = { goals: string[] } | { country: string; state: string }

/** Keeps what a new member has answered, from before the account exists until the server has it. */
export class OnboardingService extends Service {
  private readonly account = service(AccountService)
  private readonly profile = service(ProfileService)
  private readonly preferences = service(PreferencesService)
  private readonly drafts = service(Drafts)
  private readonly queue = new OfflineQueue<Answer>({
    key: 'offlineOnboarding',
    about: (answer) => Object.keys(answer),
    send: ([answer]) =>
      'goals' in answer
        ? service(GoalsService).setOnboardingGoals(answer.goals)
        : this.profile.saveUserLocation(answer.country, answer.state),
    refused: (_, error) => reportCaught(error, 'The server does not take an answer of the onboarding'),
  })

  constructor() {
    super()
    // Somebody else has signed in, or the answers have been given on another phone.
    on('event:userContextInitialized', () => {
      if (!this.kept() || this.preferences.hasCompletedOnboarding()) this.forget()
    })
  }

  /** Before the sign-up is sent: the app may end in the moment that the account exists. */
  keep(email: string, answers: OnboardingAnswers) {
    this.drafts.keep('signUp', { email: email.toLowerCase(), answers }, { isForSignUp: true })
    return this.drafts.store()
  }

  forget() {
    this.drafts.drop('signUp')
  }

  /** What the signed-in member had answered when the app ended. */
  kept() {
    const { email, answers } = this.drafts.get('signUp') ?? {}
    return email === this.account.getAccountUser().user?.email?.toLowerCase() ? answers : undefined
  }

  /** Fulfilled as soon as everything is safe: on the server, or on the phone until the server can be reached. */
  async save({ goals, country, state, preferences }: OnboardingAnswers) {
    const given = Object.entries(preferences).filter(([, value]) => value !== null && value !== false)
    await Promise.all([
      this.queue.addAll([{ goals }, ...(state ? [{ country, state }] : [])]),
      this.preferences.saveUserPreferences(given.map(([key, value]) => ({ [key]: value! }))),
    ])
    this.forget()
  }
}
