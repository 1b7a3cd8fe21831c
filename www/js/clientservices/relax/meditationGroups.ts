import type { Meditation, MeditationGroup } from './meditation.ts'

export interface ShownGroup extends MeditationGroup {
  meditations: Meditation[]
}

/** In the order in which the catalogue first names each group. */
export function groupsOf(meditations: Meditation[]): ShownGroup[] {
  const groups = new Map<number, ShownGroup>()
  for (const meditation of meditations) {
    const { group } = meditation
    if (!group) continue
    const shown = groups.get(group.id) ?? { ...group, meditations: [] }
    groups.set(group.id, shown)
    shown.meditations.push(meditation)
  }
  return [...groups.values()]
}
