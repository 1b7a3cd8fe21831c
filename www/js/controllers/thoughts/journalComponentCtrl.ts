import { ActivityService } from '../../clientservices/activities/activityService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { AudioService } from '../../clientservices/thoughts/audioService.ts'
import { thoughtActivities } from '../../clientservices/thoughts/thoughtActivities.ts'
import { Reactive, service } from '../../foundation/reactive.ts'
import { cleanString } from '../../helpers/texts.ts'
import { t } from '../../texts.ts'

const TOAST_AFTER = 300

/** Takes a quick journal entry without leaving the screen at hand. */
export class JournalComponentCtrl extends Reactive {
  private readonly activities = service(ActivityService)
  private readonly audio = service(AudioService)
  private readonly general = service(GeneralService)
  entry = ''

  save() {
    const { activityDisplay, name, thoughtType } = thoughtActivities.journal
    const text = cleanString(this.entry)
    const { id } = this.audio.createThought(activityDisplay)
    this.audio.addRecording(undefined, undefined, 'journal', text.length, id, text)
    void this.audio.postThought(id, thoughtType)
    this.activities.recordActivity(name)
    this.entry = ''
    const message = t('WE_PUT_AWAY_THIS_THOUGHT_IN_YOUR_JOURNAL')
    // Once the drawer has gone, whatever screen shows.
    setTimeout(() => this.general.showToast(message, true, 'bottom'), TOAST_AFTER)
  }
}
