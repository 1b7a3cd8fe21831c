import { FEATURE_FLAGS, FeatureService } from '../../clientservices/core/featureService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import type { FeedItemType, FeedPreference, FeedSetting } from '../../clientservices/home/feed.ts'
import { FeedService } from '../../clientservices/home/feedService.ts'
import { PathService } from '../../clientservices/paths/pathService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { t, type TextKey } from '../../texts.ts'

const ROWS: Partial<Record<FeedItemType, [flag: keyof typeof FEATURE_FLAGS, title: TextKey]>> = {
  relax: ['HOME_FREE_MEDITATIONS', 'DAILY_MEDITATIONS'],
  quote: ['HOME_DAILY_HOPE', 'DAILY_QUOTES'],
  path: ['HOME_GUIDED_JOURNEY', 'GUIDED_PATHS'],
  playlist: ['HOME_PLAYLISTS', 'SPOTIFY_PLAYLISTS'],
  community: ['HOME_CURATED_COMMUNITY', 'COMMUNITY_POSTS'],
}

/** How often Home shows what. */
export class DiscoverSettingsCtrl extends ScreenCtrl {
  private readonly features = service(FeatureService)
  private readonly feed = service(FeedService)
  private readonly paths = service(PathService)

  isLoading = false

  constructor(state: ScreenState) {
    super(state)
    if (!this.areKnown) void this.fetchSettings()
  }

  /** Not after a start without a network. */
  get areKnown() {
    return this.feed.getUserFeedSettings().length > 0
  }

  async fetchSettings() {
    this.isLoading = true
    await this.feed.getFeedSettings()
    this.isLoading = false
  }

  get settings() {
    return this.feed.getUserFeedSettings().filter((setting) => this.shouldShowSetting(setting))
  }

  shouldShowSetting({ name }: FeedSetting) {
    const [flag] = ROWS[name] ?? []
    if (!flag || !this.features.isAnyFeatureEnabled(FEATURE_FLAGS[flag])) return false
    return name !== 'path' || !!this.paths.getPathDaySuggestion()
  }

  getDisplay(type: FeedItemType) {
    const [, title] = ROWS[type] ?? []
    return title ? t(title) : ''
  }

  /** Takes effect when the server has it. */
  async updateDiscoverSelector({ name }: FeedSetting, value: FeedPreference) {
    try {
      await this.feed.setDiscoverPreferences(name, value)
    } catch (error) {
      tellFailure(error, t('PREFERENCE_NOT_SAVED'), (text) => service(GeneralService).showToast(text))
    }
  }
}
