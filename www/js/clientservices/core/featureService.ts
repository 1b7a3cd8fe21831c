import { MemberService, type ContextParts } from './memberService.ts'

/** One feature, or several of which any one will do. */
export interface FeatureFlag {
  /** A bit for each feature. */
  readonly localId: number
}

let nextBit = 0
const flag = (remoteId: string) => ({ localId: 1 << nextBit++, remoteId })
const anyOf = (...features: FeatureFlag[]): FeatureFlag => ({
  localId: features.reduce((bits, { localId }) => bits | localId, 0),
})

// The order is that of the stored bits: new flags go to the end. There is room for 28.
const flags = {
  HOME_GUIDED_JOURNEY: flag('activeHomeGuidedJourney'),
  HOME_MOOD_GRAPH: flag('activeHomeMoodGraph'),
  HOME_FEATURE_FEEDS: flag('activeHomeFeature'),
  HOME_PLAYLISTS: flag('activeHomePlaylists'),
  HOME_DAILY_HOPE: flag('activeHomeDailyHope'),
  HOME_CURATED_COMMUNITY: flag('activeHomeCuratedCommunity'),
  HOME_FREE_MEDITATIONS: flag('activeHomeFreeMeditations'),
  TOOLS_RELAX: flag('activeToolsRelax'),
  TOOLS_HEALTH: flag('activeToolsHealth'),
  TOOLS_HOPE: flag('activeToolsHope'),
  TOOLS_THOUGHTS: flag('activeToolsThought'),
  TOOLS_GOALS: flag('activeToolsGoals'),
  TOOLS_GUIDED_JOURNEYS: flag('activeToolsGuidedJourney'),
  ME_JOURNIES: flag('activeMeGuidedJourney'),
  ME_MOOD: flag('activeMeMood'),
  ME_SKILLS: flag('activeMeSkills'),
  ME_ASSESSMENTS: flag('activeMeAssessments'),
  SOCIAL_GROUPS: flag('activeGroups'),
  SOCIAL_COMMUNITIES: flag('activeCommunities'),
  YOUR_TEAM: flag('activeYourTeam'),
  EMERGENCY_RESOURCES: flag('activeEmergencyResources'),
}

export const FEATURE_FLAGS = {
  ...flags,
  ALL_TOOLS: anyOf(
    flags.TOOLS_RELAX,
    flags.TOOLS_HEALTH,
    flags.TOOLS_HOPE,
    flags.TOOLS_THOUGHTS,
    flags.TOOLS_GOALS,
    flags.TOOLS_GUIDED_JOURNEYS,
  ),
  ALL_ME_TABS: anyOf(flags.ME_JOURNIES, flags.ME_MOOD, flags.ME_SKILLS, flags.ME_ASSESSMENTS),
  ALL_SOCIAL: anyOf(flags.SOCIAL_GROUPS, flags.SOCIAL_COMMUNITIES),
  ALL_CONFIGURABLE_HOME_TILES: anyOf(
    flags.HOME_FREE_MEDITATIONS,
    flags.HOME_DAILY_HOPE,
    flags.HOME_GUIDED_JOURNEY,
    flags.HOME_PLAYLISTS,
    flags.HOME_CURATED_COMMUNITY,
  ),
}

const ALL_ON = 0xfffffff

/** Which features the server offers this member. */
export class FeatureService extends MemberService {
  availableFlags: number = this.stored('availableFlags', () => ALL_ON, 'available_feature_flags')
  protected override readonly contextParts: ContextParts = {
    featureContext: { form: {}, take: (_, context) => this.initialize(context) },
  }

  /** What the server does not name is on. */
  initialize({ featureContext }: { featureContext?: Record<string, unknown> | null }) {
    this.availableFlags = ALL_ON
    if (!featureContext) return
    for (const { localId, remoteId } of Object.values(flags)) {
      const isOff = Object.hasOwn(featureContext, remoteId) && !featureContext[remoteId]
      if (isOff) this.availableFlags &= ~localId
    }
    this.store('availableFlags')
  }

  isAnyFeatureEnabled({ localId }: FeatureFlag) {
    return (this.availableFlags & localId) !== 0
  }
}
