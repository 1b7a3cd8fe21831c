import type { ScreenState } from '../../foundation/screenCtrl.ts'
import { BACK_PRIORITY } from '../../foundation/backButton.ts'
import { WalkThroughCtrl } from './walkThroughCtrl.ts'

/** Leaves room for the toast of the journal. */
const DELAY = 3000

/** Worries go to paper, or into the journal. */
export class SleepRoutinePutAwayListCtrl extends WalkThroughCtrl {
  protected readonly SECTION_KEY = 'PREPARE_MYSELF'
  protected override readonly SECTION_STEP_KEY = 'WRITE_PUT_AWAY_LIST'
  showStepIntro = true
  isJournalOpen = false
  /** The journal is saved, and the next step comes by itself. */
  isBackButtonDisabled = false

  constructor(state: ScreenState) {
    super(state)
    this.onBackButton(
      BACK_PRIORITY.tools,
      () => (this.isJournalOpen = false),
      () => this.isJournalOpen || this.isBackButtonDisabled,
    )
  }

  openJournal() {
    this.isJournalOpen = true
  }

  onJournalClosed(isOpen: boolean) {
    this.isJournalOpen = isOpen
  }

  onJournalDone() {
    this.showStepIntro = false
    this.isBackButtonDisabled = true
    this.later(DELAY, () => {
      this.isBackButtonDisabled = false
      this.goToNextStep()
    })
  }
}
