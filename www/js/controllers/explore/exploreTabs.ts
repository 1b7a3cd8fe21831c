import type { TextKey } from '../../texts.ts'

interface ExploreTab {
  id: string
  title: TextKey
  state: 'app.explore' | 'app.tools'
}

/** Each has a state of its own; both show the same screen. */
export const exploreTabs: readonly ExploreTab[] = [
  { id: 'collections-tab', title: 'COLLECTIONS', state: 'app.explore' },
  { id: 'tools-tab', title: 'TOOLS', state: 'app.tools' },
]

export const getTabById = (id: unknown) => exploreTabs.find((tab) => tab.id === id) ?? exploreTabs[0]!
