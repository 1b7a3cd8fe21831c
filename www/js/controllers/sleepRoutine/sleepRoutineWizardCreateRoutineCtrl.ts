import { wizardCompletedModal } from '../../clientservices/sleepRoutine/modals.ts'
import { RoutineForm } from './routineForm.ts'
import { WizardScreenCtrl } from './wizardScreenCtrl.ts'

/** The routine at a glance. Everything can still be changed before it is saved. */
export class SleepRoutineWizardCreateRoutineCtrl extends WizardScreenCtrl {
  readonly form = new RoutineForm(this.routine)

  async save() {
    if (this.form.titleError) return
    try {
      await this.routines.createRoutine(this.routine)
    } catch {
      // The member has been told, and can try again.
      return
    }
    this.drafts.drop('sleepWizard')
    this.routines.markWizardActivityCompleted()
    const { notificationId, notificationTime } = this.routine
    await wizardCompletedModal.open(notificationId === null ? undefined : notificationTime)
    if (!this.hasEnded) this.routines.exitWizard()
  }
}
