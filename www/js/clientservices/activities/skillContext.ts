/** The member's level in each area, and how many actions it took. */
export type SkillContext = Record<`${SkillArea}Level` | `${SkillArea}LevelActions`, number>
type SkillArea = 'goals' | 'habits' | 'relax' | 'thoughts' | 'hope'
