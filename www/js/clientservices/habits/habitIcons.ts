import type { IconName } from '../../components/icon/icons.ts'
import type { HabitAndValues } from './habit.ts'

const icons: Record<string, IconName> = {
  Alcohol: 'wine',
  Caffeine: 'coffee',
  Eating: 'utensils',
  Exercise: 'dumbbell',
  Family: 'heart',
  Friends: 'friends',
  Hobbies: 'palette',
  Meditation: 'flower',
  Menstruation: 'droplet',
  Mood: 'smile',
  Outdoors: 'trees',
  Sleep: 'moon',
  Stress: 'bolt',
  Water: 'glass-water',
}

/** The members' own habits share one. */
export function habitIcon({ name, creatorId }: Pick<HabitAndValues, 'name' | 'creatorId'>): IconName {
  return (creatorId === 1 && icons[name]) || 'sparkles'
}
