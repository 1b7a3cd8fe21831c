import ProgressMood from '../../../views/progress/progress.mood.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { ProgressMoodCtrl } from './progressMoodCtrl.ts'

export const screens = {
  'app.progress-moodTab': screen(ProgressMood, ProgressMoodCtrl),
} satisfies Screens
