import { reportCaught } from '../../foundation/errors.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { AccountService } from '../account/accountService.ts'
import { OfflineQueue } from '../core/offlineQueue.ts'
import { StorageService } from '../core/storageService.ts'
import { storedRecord } from '../core/storedRecord.ts'
import { GoalsService } from '../goals/goalsService.ts'
import type { OnboardingAnswers } from './answers.ts'

/** Outlives the begin of the new member's session, as all that the server does not have yet. */
const KEPT = 'offlineSignUp'

/** What the server gets in requests of its own; the other answers are preferences. */
type Answer = { goals: string[] } | { country: string; state: string }

interface Kept {
  email: string
  answers: OnboardingAnswers
}

/** Keeps what a new member has answered, from before the account exists until the server has it. */
export class OnboardingService extends Service {
  private readonly account = service(AccountService)
  private readonly storage = service(StorageService)
  private readonly queue = new OfflineQueue<Answer>({
    key: 'offlineOnboarding',
    about: (answer) => Object.keys(answer),
    send: ([answer]) =>
      'goals' in answer
        ? service(GoalsService).setOnboardingGoals(answer.goals)
        : this.account.saveUserLocation(answer.country, answer.state),
    refused: (_, error) => reportCaught(error, 'The server does not take an answer of the onboarding'),
  })

  /** Before the sign-up is sent: the app may end in the moment that the account exists. */
  async keep(email: string, answers: OnboardingAnswers) {
    const kept: Kept = { email: email.toLowerCase(), answers }
    // A full phone must not stand in the way of an account.
    await this.storage.setItemAsync(KEPT, JSON.stringify(kept)).catch(() => {})
  }

  forget() {
    this.storage.removeItem(KEPT)
  }

  /** What the signed-in member had answered when the app ended. */
  async kept() {
    const kept = await storedRecord<Kept>(KEPT)
    const isOwn = kept?.email === this.account.getAccountUser().user?.email?.toLowerCase()
    return isOwn ? kept?.answers : undefined
  }

  /** Fulfilled as soon as everything is safe: on the server, or on the phone until the server can be reached. */
  async save({ goals, country, state, preferences }: OnboardingAnswers) {
    const given = Object.entries(preferences).filter(([, value]) => value !== null && value !== false)
    await Promise.all([
      this.queue.addAll([{ goals }, ...(state ? [{ country, state }] : [])]),
      this.account.saveUserPreferences(given.map(([key, value]) => ({ [key]: value! }))),
    ])
    this.forget()
  }
}
