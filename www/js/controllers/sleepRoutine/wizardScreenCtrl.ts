import type { StateParams } from '../../app.routes.ts'
import { Drafts } from '../../clientservices/core/drafts.ts'
import type { SleepRoutine } from '../../clientservices/sleepRoutine/sleepRoutine.ts'
import { SleepRoutineService } from '../../clientservices/sleepRoutine/sleepRoutineService.ts'
import type { WizardState } from '../../clientservices/sleepRoutine/wizardSteps.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'

declare module '../../clientservices/core/drafts.ts' {
  interface DraftForms {
    /** What the member has answered so far, and the screen of the wizard on which they were. */
    sleepWizard: { routine: SleepRoutine; state: WizardState }
  }
}

export type WizardGiven = StateParams['app.wizard-create-routine']

/** The screens of the wizard hand one routine on. Until it is saved, a draft keeps it for the end of the app. */
export abstract class WizardScreenCtrl extends ScreenCtrl<WizardGiven> {
  protected readonly routines = service(SleepRoutineService)
  protected readonly drafts = service(Drafts)
  private readonly begun = this.state.params.routine ?? this.drafts.get('sleepWizard')?.routine
  readonly routine = this.begun ?? this.routines.getDefaultRoutine()

  constructor(state: ScreenState<WizardGiven>) {
    super(state)
    this.watch(
      () => JSON.stringify(this.routine),
      () => this.keep(),
    )
  }

  override entered() {
    if (this.begun) this.keep()
    else void this.routines.goToSleepRoutines({ replace: true })
  }

  protected keep() {
    this.drafts.keep('sleepWizard', { routine: this.routine, state: this.state.name as WizardState })
  }
}
