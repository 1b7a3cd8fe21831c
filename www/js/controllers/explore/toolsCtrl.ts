import { CalmingService } from '../../clientservices/calmingStrategies/calmingService.ts'
import { CircleSupportService } from '../../clientservices/circleSupport/circleSupportService.ts'
import { FEATURE_FLAGS, FeatureService, type FeatureFlag } from '../../clientservices/core/featureService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { ShellService } from '../../clientservices/shell/shellService.ts'
import { SleepRoutineService } from '../../clientservices/sleepRoutine/sleepRoutineService.ts'
import { toolLooks, type ToolLook } from '../../components/toneIcon/toolLooks.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import type { TextKey } from '../../texts.ts'

export interface ToolTile {
  name: string
  look: ToolLook
  title: TextKey
  /** Without one the tool is always there. */
  flag?: FeatureFlag
  open(): unknown
}

/** Where a tool leads back to. */
const back = { backState: 'app.tools' } as const

/** The way into every tool. */
export class ToolsCtrl extends Controller {
  private readonly features = service(FeatureService)
  private readonly navigation = service(NavigationService)
  private readonly shell = service(ShellService)

  readonly mainTools = this.enabled([
    {
      name: 'meditate',
      look: toolLooks.relax,
      title: 'RELAX_ACTIVITY',
      flag: FEATURE_FLAGS.TOOLS_RELAX,
      open: () => this.navigation.goToRelax(back),
    },
    {
      name: 'journeys',
      look: toolLooks.journeys,
      title: 'GUIDED_JOURNEYS',
      flag: FEATURE_FLAGS.TOOLS_GUIDED_JOURNEYS,
      open: () => this.navigation.goToPaths(),
    },
    {
      name: 'thoughts',
      look: toolLooks.thoughts,
      title: 'THOUGHTS_ACTIVITY',
      flag: FEATURE_FLAGS.TOOLS_THOUGHTS,
      open: () => this.navigation.goToThoughts(back),
    },
    {
      name: 'hope',
      look: toolLooks.hope,
      title: 'HOPE',
      flag: FEATURE_FLAGS.TOOLS_HOPE,
      open: () => this.shell.goToPersonalFeed(undefined, undefined, back.backState),
    },
    {
      name: 'habits',
      look: toolLooks.habits,
      title: 'HEALTH',
      flag: FEATURE_FLAGS.TOOLS_HEALTH,
      open: () => this.navigation.goToHabits(back),
    },
    {
      name: 'goals',
      look: toolLooks.goals,
      title: 'GOALS',
      flag: FEATURE_FLAGS.TOOLS_GOALS,
      open: () => this.navigation.goToGoals(back),
    },
  ])

  readonly toolkit: ToolTile[] = [
    {
      name: 'support',
      look: toolLooks.circleSupport,
      title: 'CIRCLE_OF_SUPPORT',
      open: () => service(CircleSupportService).goToCircleSupport(),
    },
    {
      name: 'reminders',
      look: toolLooks.calmReminders,
      title: 'CALM_REMINDERS',
      open: () => service(CalmingService).goToCalmingStrategies(),
    },
    {
      name: 'sleep',
      look: toolLooks.sleepRoutine,
      title: 'SLEEP_ROUTINE',
      open: () => service(SleepRoutineService).goToSleepRoutines(),
    },
  ]

  private enabled(tools: ToolTile[]) {
    return tools.filter(({ flag }) => !flag || this.features.isAnyFeatureEnabled(flag))
  }
}
