import { AnalyticsService } from '../../clientservices/core/analyticsService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { NotificationService } from '../../clientservices/core/notificationService.ts'
import type { Reminder } from '../../clientservices/core/reminder.ts'
import { requirePhoneToRemind } from '../../clientservices/core/requirePhoneToRemind.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { service } from '../../foundation/reactive.ts'
import { formatDate, phoneZone } from '../../helpers/dates.ts'
import { dateTimePicker } from '../../platform/dateTimePicker.ts'
import { t } from '../../texts.ts'

/** Offers to set the daily reminder, or to end the one that is set. */
export async function showRelaxReminder() {
  const notifications = service(NotificationService)
  const reminder = await notifications.queryForRelaxReminder()
  service(OverlayService).actionSheet.show({
    titleText: t('SET_RELAX_REMINDER'),
    buttons: [
      reminder
        ? { icon: 'circle-minus', text: timeOf(reminder) }
        : { icon: 'bell', text: t('SET_DAILY_REMINDER') },
    ],
    buttonClicked: () => void (reminder ? notifications.cancelRelaxReminder() : setReminder()),
  })
}

async function setReminder() {
  if (!requirePhoneToRemind()) return
  const time = await dateTimePicker.pick({ mode: 'time', value: new Date() })
  if (!time) return
  try {
    await service(NotificationService).scheduleRelaxReminder(time)
  } catch {
    service(GeneralService).showToast(t('REMINDER_NOT_SET'))
    return
  }
  service(GeneralService).showToast(t('REMINDER_SET'), true, 'bottom')
  service(AnalyticsService).eventTrack('scheduleRelaxReminder', { category: 'relax' })
}

function timeOf({ trigger }: Reminder) {
  const { hour, minute } =
    'every' in trigger ? trigger.every : { hour: trigger.at.getHours(), minute: trigger.at.getMinutes() }
  return formatDate(new Date().setHours(hour, minute), 'LT', phoneZone())
}
