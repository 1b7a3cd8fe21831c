import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import type { SocialNotification } from '../../clientservices/community/groups.ts'
import { GroupsService } from '../../clientservices/community/groupsService.ts'
import { MemberGroupsService } from '../../clientservices/community/memberGroupsService.ts'
import { SocialNotifications } from '../../clientservices/community/socialNotifications.ts'
import { reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'
import { timeAgo } from '../../helpers/dates.ts'
import { t } from '../../texts.ts'
import { CommunityNotificationsSettingsCtrl } from '../account/communityNotificationsSettingsCtrl.ts'

const HEADLINES = {
  REPLY: ['SOMEONE_REPLIED', 'SOMEONE_REPLIED'],
  POST_LIKE: ['SOMEONE_LIKED', 'PEOPLE_LIKED'],
  COMMENT: ['SOMEONE_COMMENTED', 'PEOPLE_COMMENTED'],
  COMMENT_LIKE: ['SOMEONE_LIKED_COMMENT', 'PEOPLE_LIKED_COMMENT'],
} as const

/** What others did with the member's words. Whoever opens it has seen it all. */
export class CommunitiesNotificationsCtrl extends ScreenCtrl {
  private readonly social = service(SocialNotifications)
  private readonly navigation = service(NavigationService)
  private readonly preferences = service(PreferencesService)
  private readonly settings = this.part(CommunityNotificationsSettingsCtrl)

  override beforeEnter() {
    void this.social.clearAllPostNotifications()
    if (this.notificationsEnabled) this.clearNotifications()
  }

  override left() {
    void this.refresh()
  }

  get notificationsEnabled() {
    return this.settings.communityNotification
  }

  /** The newest first. */
  readonly notifications = this.derived(() =>
    [...(this.social.getNotificationContext()?.notifications ?? [])].sort((one, other) =>
      other.creationDate.localeCompare(one.creationDate),
    ),
  )

  saveNotificationPreference(isOn: boolean) {
    void this.settings.updateCommunityNotifications(isOn)
    if (isOn) this.clearNotifications()
  }

  /** None for a type that only a newer version of the app knows. */
  getHeadline({ type, total }: SocialNotification) {
    if (!Object.hasOwn(HEADLINES, type)) return undefined
    const [one, many] = HEADLINES[type]
    if (type === 'REPLY' || total === 1) return t(one)
    return total > 1 ? `${total} ${t(many)}` : undefined
  }

  getTimeAgo({ creationDate }: SocialNotification) {
    return timeAgo(Number(creationDate) * 1000)
  }

  /** Leads to the post or into the chat, after the rules where they are due. */
  async goToSource(notification: SocialNotification) {
    const { groupId, postId } = notification
    const areRulesDue = this.preferences.shouldShowCommunityRules()
    try {
      if (await this.isFromCommunity(notification)) {
        if (areRulesDue) void this.navigation.navigate('app.communities-help', { intro: true, postId })
        else void this.navigation.navigate('app.groups-post-comments', { postId })
      } else if (areRulesDue)
        void this.navigation.navigate('app.groups-help', { intro: true, groupId, order: 'date' })
      else void this.navigation.navigate('app.group-posts', { groupId })
    } catch (error) {
      tellFailure(error, t('GENERIC_ERROR'))
    }
  }

  /** The badge would come back if the server were asked before it has cleared the feed. */
  private async refresh() {
    await this.social.clearNotificationFeed()
    await this.social
      .updateNotificationContext()
      .catch((error: unknown) => reportUnlessHttp(error, 'Notifications cannot be fetched'))
  }

  private clearNotifications() {
    void this.social.clearNotificationFeed()
  }

  /** People also answer each other in chat groups. */
  private async isFromCommunity({ type, groupId }: SocialNotification) {
    if (type !== 'REPLY') return true
    const known = service(MemberGroupsService).getGroupImmediate(groupId)
    if (known) return known.groupType === 'COMMUNITY'
    const { publicGroups } = await service(GroupsService).findPublicGroups()
    return publicGroups.some(({ id }) => id === groupId)
  }
}
