import type { CalmingReminder } from '../../clientservices/calmingStrategies/calmingReminder.ts'
import { CalmingService } from '../../clientservices/calmingStrategies/calmingService.ts'
import { switchOrTell } from '../../clientservices/toolkit/switchOrTell.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'

/** What calms the member, and when they are reminded of it. */
export class CalmingRemindersCtrl extends ScreenCtrl {
  private readonly calming = service(CalmingService)
  readonly reminders = this.derived(() =>
    this.calming.getReminders().map((reminder) => ({
      reminder,
      isActive: this.calming.isReminderTurnedOn(reminder),
      canStart: this.calming.canStartReminder(reminder),
    })),
  )

  open({ id }: CalmingReminder) {
    // One that holds nothing stays closed.
    this.calming.goToReminder(id!).catch(() => {})
  }

  switch({ id }: CalmingReminder, isOn: boolean) {
    return switchOrTell(isOn ? this.calming.turnOnReminder(id!) : this.calming.turnOffReminder(id!))
  }

  /** Where nothing was chosen yet, as after a link. */
  begin() {
    void this.calming.goToCalmingStrategiesWizard()
  }

  edit(reminder: CalmingReminder) {
    void this.calming.goToReminderEdit(reminder)
  }
}
