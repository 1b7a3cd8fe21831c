/*
 * Offers the routine's steps for lying awake as a menu and opens the relax activity behind the one
 * picked. The question, the showStep switch and the way onward come from the base class, which
 * works with the keys set here. The activity is handed this screen's state and routine id as its
 * origin.
 */
import { RelaxService } from '../../clientservices/relax/relaxService.ts'
import { BottomSheetDialog } from '../../clientservices/shell/bottomSheetDialog.ts'
import { service } from '../../foundation/reactive.ts'
import { menu } from '../../overlays/menu.ts'
import { WalkThroughCtrl } from './walkThroughCtrl.ts'

/** In bed: sleep comes, or one of the exercises that the member has chosen helps it. */
export class SleepRoutineStrategiesCtrl extends WalkThroughCtrl {
  protected readonly SECTION_KEY = 'MY_STRATEGIES'
  /**
   * Because this key is set, the inherited goToNextStep calls steps.goToNextStep and not
   * goToNextSection.
   */
  protected override readonly SECTION_STEP_KEY = 'MY_STRATEGY_STEP'

  showActivities() {
    if (!this.routine) return
    const strategies = this.steps.getSectionSteps(this.routine, this.SECTION_KEY)
    const choices = strategies.map(({ title, meditationActivityId }) => ({
      text: title,
      run: () => this.relax(meditationActivityId),
    }))
    service(BottomSheetDialog).show({ isNight: true, ...menu(choices) })
  }

  private relax(activityId?: number) {
    // A step without an activity is still listed in the menu; picking it does nothing.
    if (!activityId) return
    const origin = {
      backState: 'app.sleep-routine-strategies',
      backStateParams: { id: this.state.params.id },
      activitySource: 'SLEEP_ROUTINES',
    }
    // The exercise may be gone from the catalogue.
    service(RelaxService)
      .goToRelaxActivity(activityId, origin)
      .catch(() => {})
  }
}
