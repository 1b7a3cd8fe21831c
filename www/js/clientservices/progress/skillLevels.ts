import type { SkillContext } from '../activities/skillContext.ts'

export type Skill = 'relax' | 'thoughts' | 'goals' | 'habits' | 'hope'

export const HIGHEST_LEVEL = 7
/** How many actions complete each level, from level 0 on. */
const requiredActions = [1, 3, 5, 10, 15, 20, 30]

export interface SkillProgress {
  level: number
  /** What the level asks for in all; nothing once every level is done. */
  required: number | undefined
  /** How far the level is done. Even an empty bar shows a sliver. */
  percentage: number
}

export function skillProgress(skill: Skill, context?: SkillContext): SkillProgress {
  const level = context?.[`${skill}Level`] ?? 0
  const required = requiredActions[level]
  const done = context?.[`${skill}LevelActions`] ?? 0
  return { level, required, percentage: required ? (100 * done) / required || 2 : 100 }
}
