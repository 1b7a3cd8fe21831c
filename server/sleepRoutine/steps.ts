import type {
  SleepRoutineCategory,
  SleepRoutineStep,
} from '../../www/js/clientservices/sleepRoutine/sleepRoutine.ts'
import { activityNamed } from '../activities/catalogue.ts'
import { stepTexts, type StepTexts } from './stepTexts.ts'

type Step = Omit<SleepRoutineStep, 'title' | 'active'> & { text: keyof StepTexts }

const strategy = (id: number, text: keyof StepTexts, exercise: string): Step => ({
  ...{ id, text, key: 'MY_STRATEGY_STEP' },
  meditationActivityId: activityNamed(exercise)!.id!,
})

/** Routines keep the numbers of their steps. */
const SECTIONS: { key: keyof StepTexts; steps: Step[] }[] = [
  { key: 'PREPARE_MY_ROOM', steps: [{ id: 1, key: 'PREPARE_MY_ROOM_STEP', text: 'room' }] },
  {
    key: 'PREPARE_MYSELF',
    steps: [
      { id: 11, key: 'LIMIT_BAD_HABITS', text: 'habits' },
      { id: 12, key: 'MAKE_TODO_LIST', text: 'tomorrow' },
      { id: 13, key: 'WRITE_PUT_AWAY_LIST', text: 'worries' },
    ],
  },
  {
    key: 'MY_STRATEGIES',
    steps: [
      strategy(21, 'story', 'COMPLETED_BEDTIME'),
      strategy(22, 'breath', 'COMPLETED_BREATHING'),
      strategy(23, 'muscles', 'COMPLETED_MUSCLE_RELAXATION'),
      strategy(24, 'body', 'COMPLETED_MINDFUL_BODY_SCAN'),
      strategy(25, 'sounds', 'COMPLETED_UNGUIDED_MEDITATION'),
    ],
  },
]

/** What a new routine proposes: a routine without any step reminds of nothing. */
export const USUAL_STEPS = [1, 12, 21]

export const isStep = (id: number) => SECTIONS.some(({ steps }) => steps.some((step) => step.id === id))

export function sectionsWith(active: readonly number[], language: string) {
  const texts = stepTexts[language]!
  return SECTIONS.map(({ key, steps }): SleepRoutineCategory => ({
    key,
    description: texts[key],
    steps: steps.map(({ text, ...step }) => ({
      ...step,
      title: texts[text],
      active: active.includes(step.id),
    })),
  }))
}
