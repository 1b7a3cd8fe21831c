import { ActivityService } from '../../clientservices/activities/activityService.ts'
import { Drafts } from '../../clientservices/core/drafts.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { AudioService } from '../../clientservices/thoughts/audioService.ts'
import { thoughtActivities } from '../../clientservices/thoughts/thoughtActivities.ts'
import { Reactive, service } from '../../foundation/reactive.ts'
import { cleanString } from '../../helpers/texts.ts'
import { t } from '../../texts.ts'

declare module '../../clientservices/core/drafts.ts' {
  interface DraftForms {
    quickJournalEntry: string
  }
}

const TOAST_AFTER = 300

/** Takes a quick journal entry without leaving the screen at hand. */
export class JournalComponentCtrl extends Reactive {
  private readonly activities = service(ActivityService)
  private readonly audio = service(AudioService)
  private readonly drafts = service(Drafts)
  private readonly general = service(GeneralService)
  private text = this.drafts.get('quickJournalEntry') ?? ''

  get entry() {
    return this.text
  }

  set entry(text) {
    this.text = text
    if (text) this.drafts.keep('quickJournalEntry', text)
    else this.drafts.drop('quickJournalEntry')
  }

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
