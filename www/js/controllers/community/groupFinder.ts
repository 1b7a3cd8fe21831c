import { ChatGroups } from '../../clientservices/community/chatGroups.ts'
import type { Group } from '../../clientservices/community/groups.ts'
import { GroupsService } from '../../clientservices/community/groupsService.ts'
import { MemberGroupsService } from '../../clientservices/community/memberGroupsService.ts'
import { joinGroupModal } from '../../clientservices/community/modals.ts'
import { SocialGates } from '../../clientservices/community/socialGates.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'

/** After the last letter. */
const SEARCHES_AFTER = 1000

/** The other ways into a chat group: by its name, by a code and by an invitation. */
export class GroupFinder extends Controller {
  private readonly chatGroups = service(ChatGroups)
  private readonly gates = service(SocialGates)
  private readonly groups = service(GroupsService)
  private readonly known = service(MemberGroupsService)
  query = ''
  hasSearchEntry = false
  isSearching = false
  searchableGroups: Group[] = []

  constructor() {
    super()
    let stopWaiting = () => {}
    this.watch(
      () => this.query,
      () => {
        stopWaiting()
        stopWaiting = this.later(SEARCHES_AFTER, () => void this.searchGroups())
      },
    )
  }

  get pendingInvites() {
    return this.known.userGroupContext?.pendingInvites ?? []
  }

  clearGroupSearch() {
    this.query = ''
    this.hasSearchEntry = false
  }

  showJoinGroup(groupId: number, code?: string) {
    return this.chatGroups.showJoinGroup(groupId, code)
  }

  /** Who has no nickname yet chooses one first. `beforeEntering` runs once the member has joined the group. */
  async showJoinGroupByCode(beforeEntering = () => {}) {
    if (!(await this.gates.hasNickname())) return
    const group = await joinGroupModal.open().catch(() => undefined)
    if (!group) return
    beforeEntering()
    await this.chatGroups.enterGroup(group.id)
  }

  async deleteInvite(groupId: number) {
    if (!(await service(OverlayService).confirmDeletion(t('DELETE_INVITE_PROMPT'), 'WITHDRAW_INVITE'))) return
    try {
      await this.groups.deleteInvite(groupId)
      const context = this.known.userGroupContext
      if (context)
        context.pendingInvites = context.pendingInvites.filter(({ userGroup }) => userGroup.id !== groupId)
    } catch (error) {
      tellFailure(error, t('DELETE_INVITE_ERROR'))
    }
  }

  private async searchGroups() {
    const query = this.query.trim()
    this.hasSearchEntry = this.isSearching = !!query
    if (!query) return
    try {
      const found = await this.groups.searchForGroup(query)
      // The member has looked for something else meanwhile.
      if (!found) return
      this.searchableGroups = found
    } catch (error) {
      this.clearGroupSearch()
      tellFailure(error, t('GROUP_SEARCH_ERROR'))
    }
    this.isSearching = false
  }
}
