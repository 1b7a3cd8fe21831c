import Generic from '../../../views/habits/habits.generic.vue'
import Mood from '../../../views/habits/habits.mood.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { HabitsMoodCtrl } from './habitsMoodCtrl.ts'
import { HabitsTypeCtrl } from './habitsTypeCtrl.ts'

const mood = screen(Mood, HabitsMoodCtrl)

export const screens = {
  'app.home-Mood': mood,
  'app.tools-Mood': mood,
  'app.paths-Mood': mood,
  'app.habits-Mood': mood,
  'app.progress-MoodRating': mood,
  'app.habits-generic': screen(Generic, HabitsTypeCtrl),
} satisfies Screens
