import Add from '../../../views/habits/habits.add.vue'
import Create from '../../../views/habits/habits.create.vue'
import Generic from '../../../views/habits/habits.generic.vue'
import Mood from '../../../views/habits/habits.mood.vue'
import Habits from '../../../views/habits/habits.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { HabitsAddCtrl } from './habitsAddCtrl.ts'
import { HabitsCreateCtrl } from './habitsCreateCtrl.ts'
import { HabitsCtrl } from './habitsCtrl.ts'
import { HabitsMoodCtrl } from './habitsMoodCtrl.ts'
import { HabitsTypeCtrl } from './habitsTypeCtrl.ts'

const mood = screen(Mood, HabitsMoodCtrl)

export const screens = {
  'app.habits': screen(Habits, HabitsCtrl),
  'app.paths-habits': screen(Habits, HabitsCtrl),
  'app.habits-add': screen(Add, HabitsAddCtrl),
  'app.habits-create': screen(Create, HabitsCreateCtrl),
  'app.home-Mood': mood,
  'app.tools-Mood': mood,
  'app.paths-Mood': mood,
  'app.habits-Mood': mood,
  'app.progress-MoodRating': mood,
  'app.habits-generic': screen(Generic, HabitsTypeCtrl),
} satisfies Screens
