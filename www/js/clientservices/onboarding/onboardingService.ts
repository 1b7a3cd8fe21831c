import { reportCaught } from '../../foundation/errors.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { AccountService } from '../account/accountService.ts'
import { OfflineQueue } from '../core/offlineQueue.ts'
import { GoalsService } from '../goals/goalsService.ts'
import type { OnboardingAnswers } from './answers.ts'

/** What the server gets in requests of its own; the other answers are preferences. */
type Answer = { goals: string[] } | { country: string; state: string }

/** Keeps what a new member has answered, from the moment that the account exists. */
export class OnboardingService extends Service {
  private readonly account = service(AccountService)
  private readonly queue = new OfflineQueue<Answer>({
    key: 'offlineOnboarding',
    about: (answer) => Object.keys(answer),
    send: ([answer]) =>
      'goals' in answer
        ? service(GoalsService).setOnboardingGoals(answer.goals)
        : this.account.saveUserLocation(answer.country, answer.state),
    refused: (_, error) => reportCaught(error, 'The server does not take an answer of the onboarding'),
  })

  /** Fulfilled as soon as everything is safe: on the server, or on the phone until the server can be reached. */
  async save({ goals, country, state, preferences }: OnboardingAnswers) {
    const given = Object.entries(preferences).filter(([, value]) => value !== null && value !== false)
    await Promise.all([
      this.queue.addAll([{ goals }, ...(state ? [{ country, state }] : [])]),
      this.account.saveUserPreferences(given.map(([key, value]) => ({ [key]: value! }))),
    ])
  }
}
