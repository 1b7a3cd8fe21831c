import { ShellService } from '../../clientservices/shell/shellService.ts'
import { thoughtFlow } from '../../clientservices/thoughts/thoughtFlows.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { RethinkRecordCtrl } from './rethinkRecordCtrl.ts'

const TEXTS = {
  gratitude: { title: 'THOUGHTS_ACTIVITY_GRATITUDE', header: 'JOURNAL_GRATITUDE_HEADER' },
  positivity: { title: 'THOUGHTS_ACTIVITY_POSITIVITY', header: 'JOURNAL_POSITIVITY_AUDIO_HEADER' },
  journal: { title: 'ADD_JOURNAL', header: 'JOURNAL_RECORD_HEADER' },
} as const

/** A journal that is spoken. */
export class JournalRecordCtrl extends RethinkRecordCtrl {
  private get journalType() {
    const { journalType } = this.params
    return (['gratitude', 'positivity'] as const).find((type) => type === journalType) ?? 'journal'
  }

  /** Words of thanks never end up as another kind of journal. */
  protected override get kind() {
    return this.journalType
  }

  getJournalTitle() {
    return t(TEXTS[this.journalType].title)
  }

  getJournalHeader() {
    return t(TEXTS[this.journalType].header)
  }

  override async nextStep() {
    if (!(await this.closeRecording())) return
    const { activityDisplay, name } = thoughtFlow(this.journalType)
    const { id } = this.audio.createThought(activityDisplay)
    this.saveThought(id, 'journal', 'AUDIO_JOURNAL')
    this.recordActivity(name)
    if (!this.hasEnded) service(ShellService).toolsBackButtonAction()
  }
}
