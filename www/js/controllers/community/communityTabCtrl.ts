import { AccountService } from '../../clientservices/account/accountService.ts'
import { getUserAvatar } from '../../clientservices/account/avatars.ts'
import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { ChatGroups } from '../../clientservices/community/chatGroups.ts'
import {
  getCommunityDescription,
  getCommunityImage,
  getCommunityName,
} from '../../clientservices/community/communityDisplay.ts'
import type { Group } from '../../clientservices/community/groups.ts'
import { GroupsService } from '../../clientservices/community/groupsService.ts'
import { MemberGroupsService } from '../../clientservices/community/memberGroupsService.ts'
import { SocialGates } from '../../clientservices/community/socialGates.ts'
import { SocialNotifications } from '../../clientservices/community/socialNotifications.ts'
import { AnalyticsService } from '../../clientservices/core/analyticsService.ts'
import { Environment } from '../../clientservices/core/environmentService.ts'
import { FEATURE_FLAGS, FeatureService } from '../../clientservices/core/featureService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { ShellService } from '../../clientservices/shell/shellService.ts'
import { ToolShortcutsService } from '../../clientservices/shell/toolShortcutsService.ts'
import { HELP_CENTER } from '../../environments/publicPages.ts'
import { BACK_PRIORITY } from '../../foundation/backButton.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { authorPicture } from '../../helpers/authors.ts'
import { menu } from '../../overlays/menu.ts'
import { t } from '../../texts.ts'
import { onceMemberIsKnown } from './onceMemberIsKnown.ts'

const tabs = [
  { id: 'communities', title: 'DISCUSSIONS' },
  { id: 'groups', title: 'CHAT_GROUPS' },
] as const
type Tab = (typeof tabs)[number]

/** Of each of these, the first has a place of its own in the app. */
const ELSEWHERE: readonly Group['groupType'][] = ['PERSONAL', 'CLIENT', 'COACH']

/** The Community tab's first screen: the public discussions, or the member's chat groups. */
export class CommunityTabCtrl extends ScreenCtrl {
  private readonly account = service(AccountService)
  private readonly analytics = service(AnalyticsService)
  private readonly environment = service(Environment)
  private readonly features = service(FeatureService)
  private readonly gates = service(SocialGates)
  private readonly groups = service(GroupsService)
  private readonly known = service(MemberGroupsService)
  private readonly navigation = service(NavigationService)
  private readonly notifications = service(SocialNotifications)
  private readonly preferences = service(PreferencesService)
  private readonly router = service(RouterService)
  readonly tabs = tabs
  activeTab: Tab['id'] = 'communities'
  loadingCommunities = false
  loadingGroups = false
  /** The communities could not be had. */
  hasFailed = false
  shouldShowSocialNotificationBadge = false
  private showBrowseIfEmpty = false
  private readonly isReady: Promise<void>

  constructor(state: ScreenState) {
    super(state)
    this.isReady = this.groups.whenRead.then(() => this.chooseTab())
    this.onBackButton(BACK_PRIORITY.tools, () => this.goBack())
    this.on('event:appResumed', () => void this.loadActiveTab())
    this.on('event:online', () => void this.loadActiveTab())
  }

  override beforeEnter() {
    onceMemberIsKnown(this, () => this.greet())
  }

  override entered() {
    void this.loadActiveTab()
    void this.checkForNewNotifications()
    // Nothing leads back from here: it is where the tab begins.
    this.router.clearHistory('communityContent')
  }

  get activeTabConfig() {
    return tabs.find(({ id }) => id === this.activeTab)!
  }

  /** In the server's order. Nothing as long as they have not come. */
  readonly communities = this.derived(() =>
    this.known.publicGroupContext?.publicGroups.map((community) => ({
      ...community,
      displayImageUrl: getCommunityImage('COMMUNITY_FEATURE', community),
      rowDisplayImageUrl: getCommunityImage('COMMUNITY_ROW', community),
    })),
  )

  get featuredCommunity() {
    return this.communities?.find(({ featured }) => featured)
  }

  /** Each once, without those that have a place elsewhere in the app. */
  readonly userGroups = this.derived(() => {
    const groups = this.known.userGroupContext?.userGroups ?? []
    const all = groups.filter(({ id }, index) => groups.findIndex((group) => group.id === id) === index)
    const elsewhere = ELSEWHERE.map((type) => all.find(({ groupType }) => groupType === type)?.id)
    return all.filter(({ id }) => !elsewhere.includes(id))
  })

  get chatGroups() {
    return this.userGroups.filter(({ groupType }) => groupType === 'GROUP')
  }

  get isOffline() {
    return !this.environment.isOnline()
  }

  getCommunityName(community: Group) {
    return getCommunityName(community)
  }

  getCommunityDescription(community: Group) {
    return getCommunityDescription(community)
  }

  getUserAvatar() {
    return authorPicture(getUserAvatar(this.account.getAccountUser().user))
  }

  hasGroupNotification(groupId: number) {
    return this.notifications.hasGroupNotification(groupId)
  }

  /** The tab that the member chooses is the one that opens the next time. */
  async onTabClicked(tab: Tab) {
    if (this.gates.checkOfflineMode()) return
    this.groups.setLastActiveTab(tab.id)
    this.activeTab = tab.id
    await this.loadActiveTab()
  }

  /** What shows stays until the new list is there. */
  async loadCommunities() {
    this.loadingCommunities = !this.communities
    this.hasFailed = false
    try {
      await this.groups.findPublicGroups()
    } catch (error) {
      this.hasFailed = true
      tellFailure(error, t('LOADING_COMMUNITIES_ERROR'), (text) =>
        service(GeneralService).showToast(text, true),
      )
    } finally {
      this.loadingCommunities = false
    }
  }

  async loadGroups(force = false) {
    this.loadingGroups = !this.known.userGroupContext
    try {
      await this.groups.findUserGroups(force)
    } catch (error) {
      tellFailure(error, t('LOADING_GROUPS_ERROR'))
      return
    } finally {
      this.loadingGroups = false
    }
    if (!this.showBrowseIfEmpty || !this.hasNoGroup || !this.isShown) return
    this.showBrowseIfEmpty = false
    void this.browseCuratedGroups()
  }

  goToGroup({ id, groupType }: Group) {
    if (this.gates.checkOfflineMode()) return
    if (groupType === 'GROUP') service(ChatGroups).openGroup(id)
    else service(ToolShortcutsService).goToCommunityById(id)
  }

  browseCuratedGroups() {
    return service(ChatGroups).browseCuratedGroups()
  }

  isOwnGroup(group: Group) {
    return service(ChatGroups).isOwn(group)
  }

  archiveGroup(group: Group) {
    return service(ChatGroups).archiveGroup(group)
  }

  goToNotifications() {
    this.shouldShowSocialNotificationBadge = false
    void this.navigation.navigate('app.communities-notifications')
  }

  /** Others know the member by a nickname of their own: it comes first. */
  goToProfile() {
    if (this.gates.shouldShowEditNickname()) void service(ChatGroups).showUpdateNickname()
    else void this.navigation.navigate('app.community-profile')
  }

  showHelp() {
    const rules = this.isForGroups ? 'app.groups-help' : 'app.communities-help'
    service(OverlayService).actionSheet.show({
      cancelText: t('CANCEL'),
      ...menu([
        {
          text: t('ABOUT_COMMUNITY'),
          icon: 'help',
          run: () => service(ShellService).showActivityIntroModal('community'),
        },
        {
          text: t('VIEW_COMMON_QUESTIONS'),
          icon: 'file',
          run: () => service(GeneralService).openInAppBrowserURL(`${HELP_CENTER}/community`, '_blank'),
        },
        { text: t('VIEW_RULES'), icon: 'community', run: () => this.navigation.navigate(rules) },
      ]),
    })
  }

  private get isForGroups() {
    return this.state.name === 'app.groups'
  }

  private get hasNoGroup() {
    return !!this.known.userGroupContext && this.userGroups.length === 0
  }

  /** Says what communities are for, or shows the chat groups on offer, to whoever has not seen them yet. */
  private greet() {
    const isIntroduced = this.gates.introduceCommunity(() => {
      if (this.isForGroups && this.hasNoGroup) void this.browseCuratedGroups()
    })
    if (isIntroduced || !this.isForGroups) return
    const hasBrowsed = this.preferences.getUserPreference('viewed_groups_popup') ?? 'false'
    if (hasBrowsed === 'false') this.showBrowseIfEmpty = true
  }

  /** That of the last time, unless the member's plan has only the other one. */
  private chooseTab() {
    const isOn = (flags: (typeof FEATURE_FLAGS)['SOCIAL_GROUPS']) => this.features.isAnyFeatureEnabled(flags)
    this.activeTab = this.groups.getLastActiveTab() === 'groups' ? 'groups' : 'communities'
    if (this.activeTab === 'communities' && !isOn(FEATURE_FLAGS.SOCIAL_COMMUNITIES)) this.activeTab = 'groups'
    if (this.activeTab === 'groups' && !isOn(FEATURE_FLAGS.SOCIAL_GROUPS)) void this.router.open('/app/home')
  }

  private async loadActiveTab() {
    await this.isReady
    if (!this.account.isLoggedIn() || this.isOffline) return
    const isCommunities = this.activeTab === 'communities'
    this.analytics.eventTrack(isCommunities ? 'activateCommunities' : 'activateGroups', { category: 'group' })
    await (isCommunities ? this.loadCommunities() : this.loadGroups())
  }

  private async checkForNewNotifications() {
    if (!this.account.isLoggedIn() || this.isOffline) return
    try {
      await this.notifications.updateNotificationContext()
      this.shouldShowSocialNotificationBadge = this.notifications.shouldShowNotificationBadge()
    } catch (error) {
      reportUnlessHttp(error, 'What is new in the communities cannot be fetched')
    }
  }

  private goBack() {
    if (this.isForGroups) service(ShellService).goBack()
    else void this.router.open('/app/home')
  }
}
