import { service } from '../../foundation/reactive.ts'
import { NavigationService } from '../shell/navigationService.ts'
import type { SleepRoutine } from './sleepRoutine.ts'

/** The questions of the wizard, in their order. After the last one comes the summary. */
export const WIZARD_STEPS = [
  { key: 'MY_REMINDER', state: 'app.wizard-reminder-step' },
  { key: 'PREPARE_MY_ROOM', state: 'app.wizard-prep-room-step' },
  { key: 'PREPARE_MYSELF', state: 'app.wizard-prep-self-step' },
  { key: 'MY_STRATEGIES', state: 'app.wizard-strategies-step' },
] as const

export type WizardStepKey = (typeof WIZARD_STEPS)[number]['key']
export type WizardState = (typeof WIZARD_STEPS)[number]['state'] | 'app.wizard-create-routine'

export const getWizardStepsTotal = () => WIZARD_STEPS.length

/** Counted from 1; 0 for what is no step. */
export const getWizardStepPositionByKey = (key: string) =>
  WIZARD_STEPS.findIndex((step) => step.key === key) + 1

/** Opens the screen after that step, or the first one. The routine that is being made goes along. */
export function goToNextWizardStep(routine: SleepRoutine, key?: WizardStepKey) {
  const next = WIZARD_STEPS[getWizardStepPositionByKey(key ?? '')]?.state ?? 'app.wizard-create-routine'
  return service(NavigationService).navigate(next, { routine })
}
