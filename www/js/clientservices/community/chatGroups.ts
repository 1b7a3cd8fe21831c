import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { PreferencesService } from '../account/preferencesService.ts'
import { AnalyticsService } from '../core/analyticsService.ts'
import { MemberService } from '../core/memberService.ts'
import { tellFailure } from '../core/tellFailure.ts'
import { NavigationService } from '../shell/navigationService.ts'
import { OverlayService } from '../shell/overlayService.ts'
import { RouterService } from '../shell/routerService.ts'
import type { Group } from './groups.ts'
import { GroupsService } from './groupsService.ts'
import { browseGroupsModal } from './modals.ts'
import { PostActions } from './postActions.ts'
import { SocialGates } from './socialGates.ts'

/** Finding a chat group, joining it and leaving it. The member's groups stand in `MemberGroupsService`. */
export class ChatGroups extends MemberService {
  private readonly actions = service(PostActions)
  private readonly analytics = service(AnalyticsService)
  private readonly gates = service(SocialGates)
  private readonly groups = service(GroupsService)
  private readonly navigation = service(NavigationService)
  private readonly overlays = service(OverlayService)
  private readonly preferences = service(PreferencesService)
  private readonly router = service(RouterService)
  /** What was on offer the last time. */
  curatedGroups: Group[] | undefined = this.held('curatedGroups', () => undefined)
  /** The member has left the nickname for later, and with it this group. */
  awaitedGroup: Pick<Group, 'id' | 'code'> | undefined = this.held('awaitedGroup', () => undefined)

  /** Shows which chat groups there are, and joins the one that the member chooses. */
  async browseCuratedGroups() {
    if (this.gates.checkOfflineMode()) return
    void this.preferences.setUserPreference('viewed_groups_popup', 'true')
    const group = await browseGroupsModal.open().catch(() => undefined)
    if (group) await this.showJoinGroup(group.id, group.code)
  }

  /** Without a code the member was invited. Who has no nickname yet chooses one first. */
  async showJoinGroup(id: number, code?: string) {
    if (!this.gates.shouldShowEditNickname()) return this.joinGroup({ id, code })
    this.awaitedGroup = { id, code }
    await this.showUpdateNickname()
  }

  /** Once there is a nickname, the member comes into the group for which they were asked for it. */
  async showUpdateNickname() {
    const hasNickname = await this.gates.showUpdateNickname()
    if (hasNickname && this.awaitedGroup) await this.joinGroup(this.awaitedGroup)
  }

  /** It ends for everybody when the member goes. */
  isOwn(group: Group) {
    return !group.curated && this.actions.isPostOwner(group)
  }

  /** Asks first. What the member has started themselves is closed for everybody. */
  async archiveGroup(group: Group) {
    if (this.gates.checkOfflineMode()) return
    this.analytics.eventTrack('archiveGroupPopup', { category: 'group' })
    const isOwn = this.isOwn(group)
    const question = t(isOwn ? 'ARCHIVE_OWN_GROUP_PROMPT' : 'ARCHIVE_GROUP_PROMPT')
    if (!(await this.overlays.confirmDeletion(question, isOwn ? 'REMOVE' : 'LEAVE'))) {
      this.analytics.eventTrack('archiveGroupCancel', { category: 'groups' })
      return
    }
    if (isOwn) this.analytics.eventTrack('archiveGroupConfirm', { category: 'groups' })
    try {
      await (isOwn ? this.groups.archiveGroup(group.id) : this.groups.leaveGroup(group.id))
    } catch (error) {
      tellFailure(error, t('ARCHIVE_GROUP_ERROR'))
    }
  }

  private async joinGroup({ id, code }: Pick<Group, 'id' | 'code'>) {
    if (this.gates.checkOfflineMode()) return
    const joining: Promise<unknown> = code ? this.groups.joinGroup(code) : this.groups.acceptInvite(id)
    try {
      await this.overlays.loading.showForPromise(joining)
    } catch (error) {
      tellFailure(error, t('JOIN_GROUP_ERROR'))
      return
    }
    this.awaitedGroup = undefined
    if (code) await this.enterGroup(id)
    // Who was invited looks at the group when they like.
    else await this.reloadGroups()
  }

  /** For somebody who has just joined it, unless they go on to something else. */
  async enterGroup(id: number) {
    const { current } = this.router
    if ((await this.reloadGroups()) && current === this.router.current) this.openGroup(id)
  }

  private async reloadGroups() {
    try {
      await this.groups.findUserGroups(true)
      return true
    } catch (error) {
      tellFailure(error, t('LOADING_GROUPS_ERROR'))
      return false
    }
  }

  /** Leads into its chat, after the rules where they are due. */
  openGroup(groupId: number) {
    const chat = { groupId, order: 'date' }
    if (this.preferences.shouldShowCommunityRules())
      void this.navigation.navigate('app.groups-help', { ...chat, intro: true })
    else void this.navigation.navigate('app.group-posts', chat)
  }
}
