import { FEATURE_FLAGS } from '../../clientservices/core/featureService.ts'
import type { TextKey } from '../../texts.ts'

export type MeView = 'JOURNEY' | 'MOOD' | 'SKILLS' | 'ASSESSMENTS'

interface MeTab {
  id: string
  view: MeView
  title: TextKey
  flag: (typeof FEATURE_FLAGS)[keyof typeof FEATURE_FLAGS]
}

/** In the order of the tab bar. */
export const meTabs: readonly MeTab[] = [
  { id: 'me-journeys', view: 'JOURNEY', title: 'JOURNEYS', flag: FEATURE_FLAGS.ME_JOURNIES },
  { id: 'me-mood', view: 'MOOD', title: 'MOOD_ACTIVITY', flag: FEATURE_FLAGS.ME_MOOD },
  { id: 'me-skills', view: 'SKILLS', title: 'SKILLS', flag: FEATURE_FLAGS.ME_SKILLS },
  { id: 'me-assessments', view: 'ASSESSMENTS', title: 'ASSESSMENTS', flag: FEATURE_FLAGS.ME_ASSESSMENTS },
]

/** The asked-for tab or the next one that is enabled, each tried once. With none, the asked-for one. */
export function availableView(asked: MeView, isEnabled: (view: MeView) => boolean): MeView {
  const start = meTabs.findIndex(({ view }) => view === asked)
  const inTurn = [...meTabs.slice(start), ...meTabs.slice(0, start)]
  return inTurn.find(({ view }) => isEnabled(view))?.view ?? asked
}

/** In addresses and parameters tabs are written small, and only so. */
export function viewOfParam(param: unknown) {
  return meTabs.find(({ view }) => view.toLowerCase() === param)?.view
}

export function viewOfName(name: string | null | undefined) {
  return meTabs.find(({ view }) => view === name)?.view
}
