import type { StateName } from '../../app.routes.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { Environment } from '../core/environmentService.ts'
import { NavigationService } from '../shell/navigationService.ts'
import { OverlayService } from '../shell/overlayService.ts'
import type { SleepRoutine } from './sleepRoutine.ts'
import { SleepRoutineService } from './sleepRoutineService.ts'

type RoutineState = Extract<StateName, `app.sleep-routine-${string}`>

interface Section {
  /** Where the section is one screen. */
  screen?: RoutineState
  /** Of each step, in the order in which they are walked through. */
  steps: Partial<Record<string, RoutineState>>
}

const ROUTINE_SECTIONS: Partial<Record<string, Section>> = {
  PREPARE_MY_ROOM: { screen: 'app.sleep-routine-prep-room', steps: {} },
  PREPARE_MYSELF: {
    steps: {
      LIMIT_BAD_HABITS: 'app.sleep-routine-limit-bad-habits',
      MAKE_TODO_LIST: 'app.sleep-routine-make-todo-list',
      WRITE_PUT_AWAY_LIST: 'app.sleep-routine-put-away-list',
    },
  },
  // One screen offers them all.
  MY_STRATEGIES: { steps: { MY_STRATEGY_STEP: 'app.sleep-routine-strategies' } },
}

const NEEDS_NETWORK: RoutineState = 'app.sleep-routine-put-away-list'

/** Leads through a routine at bedtime, past everything that is no part of it. */
export class SleepRoutineStepsService extends Service {
  private readonly environment = service(Environment)
  private readonly navigation = service(NavigationService)
  private readonly overlays = service(OverlayService)
  private readonly routines = service(SleepRoutineService)

  goToSection(sectionKey: string, routine: SleepRoutine): Promise<void> {
    const screen = ROUTINE_SECTIONS[sectionKey]?.screen
    return screen ? this.show(screen, routine) : this.goToNextStep(routine, sectionKey)
  }

  /** The first one without a key. After the last one: good night. */
  goToNextSection(routine: SleepRoutine, sectionKey?: string): Promise<void> {
    const next = after(sectionKey, this.getRoutineCategoriesWithActiveSteps(routine))
    return next ? this.goToSection(next, routine) : this.navigation.navigate('app.sleep-routine-end')
  }

  /** The section's first one without a step's key. */
  async goToNextStep(routine: SleepRoutine, sectionKey: string, stepKey?: string): Promise<void> {
    const next = this.getNextStepKey(routine, sectionKey, stepKey)
    const screen = next && ROUTINE_SECTIONS[sectionKey]!.steps[next]
    if (!screen) return this.goToNextSection(routine, sectionKey)
    if (screen === NEEDS_NETWORK && !this.environment.isOnline()) {
      await this.overlays.showAlert(t('GENERIC_OFFLINE_ERROR'))
      // Nobody is kept awake by it.
      if (!this.environment.isOnline()) return this.goToNextStep(routine, sectionKey, next)
    }
    return this.show(screen, routine)
  }

  getSectionSteps(routine: SleepRoutine, sectionKey: string) {
    const section = this.routines.getRoutineCategoryByKey(routine, sectionKey)
    return section?.steps.filter(({ active }) => active) ?? []
  }

  private getRoutineCategoriesWithActiveSteps({ categories }: SleepRoutine) {
    return categories.filter(({ steps }) => steps.some(({ active }) => active)).map(({ key }) => key)
  }

  private getNextStepKey(routine: SleepRoutine, sectionKey: string, stepKey?: string) {
    const active = new Set(this.getSectionSteps(routine, sectionKey).map(({ key }) => key))
    const known = Object.keys(ROUTINE_SECTIONS[sectionKey]?.steps ?? {})
    return after(
      stepKey,
      known.filter((key) => active.has(key)),
    )
  }

  private show(screen: RoutineState, { id }: SleepRoutine) {
    return this.navigation.navigate(screen, { id })
  }
}

/** One that is not among them any more leads to the first: its step may have been taken out meanwhile. */
const after = (key: string | undefined, keys: readonly string[]) => keys[keys.indexOf(key ?? '') + 1]
