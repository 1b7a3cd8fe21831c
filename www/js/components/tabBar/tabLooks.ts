import type { TextKey } from '../../texts.ts'
import type { IconName } from '../icon/icons.ts'

/** By the view that the tab's screens fill. */
export const TAB_LOOKS: Record<string, { word: string; title: TextKey; icon: IconName }> = {
  homeContent: { word: 'home', title: 'HOME', icon: 'home' },
  toolContent: { word: 'tools', title: 'EXPLORE', icon: 'explore' },
  careteamContent: { word: 'team', title: 'NW_CARE_TEAM', icon: 'clinical' },
  communityContent: { word: 'community', title: 'COMMUNITY', icon: 'community' },
  progressContent: { word: 'progress', title: 'ME', icon: 'me' },
}
