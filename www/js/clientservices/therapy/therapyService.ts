import { Service, service } from '../../foundation/reactive.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { Drafts } from '../core/drafts.ts'
import { RouterService } from '../shell/routerService.ts'
import { therapyUpgradeModal } from './modals.ts'

declare module '../core/drafts.ts' {
  interface DraftForms {
    /** Where the member lives. */
    'way to a therapist': { state?: string | undefined }
  }
}

export interface TherapyQuestion {
  therapyQuestionKey: string
  therapyQuestionLabel: string
}

const UPGRADE_MODAL_ROOT_STATE = 'app.therapy.upgrade'

/** The way to a therapist, from the first page to the booking: a window whose steps are screens. */
export class TherapyService extends Service {
  private readonly authHttp = service(AuthHttp)
  private readonly drafts = service(Drafts)
  private readonly router = service(RouterService)
  /** From where the member has set out. */
  private upgradeModalBackState = this.router.current
  upgradeModalOpened = false

  readonly upgradeModal = {
    /** Settles when the window has ended: by a rejection, as nothing is answered. Nobody has to watch it. */
    open: () => {
      const ending = this.open()
      ending.catch(() => {})
      return ending
    },
    dismiss: () => void therapyUpgradeModal.dismiss(),
  }

  isStep({ name }: { name: string }) {
    return name.startsWith(UPGRADE_MODAL_ROOT_STATE)
  }

  /** However the window has ended: back to where the member has set out, past all steps. */
  leaveSteps() {
    this.upgradeModalOpened = false
    this.drafts.drop('way to a therapist')
    const { current } = this.router
    if (current && this.isStep(current))
      void this.router.backTo(this.upgradeModalBackState, { animate: false })
  }

  getTherapyPollQuestions() {
    return this.authHttp.get<TherapyQuestion[]>('/account/therapy-questions')
  }

  storeExclusionAnswers(answers: string[], isCoaching: boolean) {
    const sets = 'answers about therapy'
    return this.authHttp.post('/account/therapy-questions', { answers, isCoaching }, { sets })
  }

  private async open() {
    if (this.upgradeModalOpened) return
    this.upgradeModalOpened = true
    this.upgradeModalBackState = this.router.current
    try {
      await this.router.go('app.therapy.upgrade.home')
      const { result } = await therapyUpgradeModal.show()
      return await result
    } catch (error) {
      this.leaveSteps()
      throw error
    }
  }
}
