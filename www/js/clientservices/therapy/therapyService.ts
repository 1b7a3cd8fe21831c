import { Service, service } from '../../foundation/reactive.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { notAvailable } from '../core/notAvailable.ts'

interface TherapyQuestion {
  therapyQuestionKey: string
  therapyQuestionLabel: string
}

export class TherapyService extends Service {
  private readonly authHttp = service(AuthHttp)

  /** The way to a therapist, from the first page to the booking. Fulfilled when it closes. */
  readonly upgradeModal = { open: (): Promise<void> => notAvailable() }

  getTherapyPollQuestions() {
    return this.authHttp.get<TherapyQuestion[]>('/account/therapy-questions')
  }

  storeExclusionAnswers(answers: string[], isCoaching: boolean) {
    return this.authHttp.post('/account/therapy-questions', { answers, isCoaching })
  }
}
