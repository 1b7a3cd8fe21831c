import ReminderSchedule from '../../../views/calmingStrategies/reminder-schedule.vue'
import Reminder from '../../../views/calmingStrategies/reminder.vue'
import Reminders from '../../../views/calmingStrategies/reminders.vue'
import WizardIntro from '../../../views/calmingStrategies/wizard-intro.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { CalmingReminderCtrl } from './calmingReminderCtrl.ts'
import { CalmingReminderScheduleCtrl } from './calmingReminderScheduleCtrl.ts'
import { CalmingRemindersCtrl } from './calmingRemindersCtrl.ts'
import { CalmingWizardCtrl } from './calmingWizardCtrl.ts'

export const screens = {
  'app.calming-strategies': screen(Reminders, CalmingRemindersCtrl),
  'app.calming-reminder': screen(Reminder, CalmingReminderCtrl),
  'app.calming-reminder-create': screen(ReminderSchedule, CalmingReminderScheduleCtrl),
  'app.calming-reminder-edit': screen(ReminderSchedule, CalmingReminderScheduleCtrl),
  'app.calming-strategies-wizard': screen(WizardIntro, CalmingWizardCtrl),
} satisfies Screens
