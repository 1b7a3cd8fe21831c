/*
 * Sums up the week's moods as one value with its word, and leads on to the mood progress or the
 * export. The numbers come from the week's own controller, so `value` and `text` follow whatever
 * that holds.
 */
import { ReportService } from '../../clientservices/progress/reportService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { ShellService } from '../../clientservices/shell/shellService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { t, type TextKey } from '../../texts.ts'
import { MoodWeekCtrl } from '../progress/moodWeekCtrl.ts'

/** From the heaviest to the lightest. */
const MOODS: TextKey[] = [
  ...(['MOOD_Awful', 'MOOD_Bad', 'MOOD_Not_Good', 'MOOD_Okay'] as const),
  ...(['MOOD_Good', 'MOOD_Very_Good', 'MOOD_Great'] as const),
]

/** How the member has been lately. */
export class ProgressHomeCtrl extends Controller {
  private readonly reports = service(ReportService)
  private readonly overlays = service(OverlayService)
  private readonly shell = service(ShellService)
  readonly week = this.part(MoodWeekCtrl)

  /** From 1 to 7; nothing without any mood. */
  get value() {
    const days = Object.values(this.week.moodAverages)
    // Each entry weighs the same: 4, 5 and 5 make 4.67, rounded to 5. The length check keeps an
    // empty week from dividing by zero.
    return days.length > 0 ? Math.round(days.reduce((sum, day) => sum + day, 0) / days.length) : undefined
  }

  get text() {
    // Values start at 1 and the list at 0, so 5 picks MOOD_Good.
    return t(this.value ? MOODS[this.value - 1]! : 'NO_MOOD_RATINGS')
  }

  open() {
    this.shell.goToProgress('mood')
  }

  showOptions() {
    this.overlays.actionSheet.show({
      titleText: t('OPTIONS'),
      buttons: [{ text: t('EXPORT_DATA'), icon: 'share' }],
      buttonClicked: () => void this.reports.exportProgressHistory(),
    })
  }
}
