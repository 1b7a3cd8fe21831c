import { ChatGroups } from '../../clientservices/community/chatGroups.ts'
import { initializeCuratedGroups } from '../../clientservices/community/communityDisplay.ts'
import type { Group } from '../../clientservices/community/groups.ts'
import { GroupsService } from '../../clientservices/community/groupsService.ts'
import { MemberGroupsService } from '../../clientservices/community/memberGroupsService.ts'
import { reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import { ModalCtrl, type ModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'

import { GroupFinder } from './groupFinder.ts'

const LONGEST_DESCRIPTION = 140

/** The chat groups that everybody may join, by what they are about. */
export class BrowseGroupsCtrl extends ModalCtrl<undefined, Group> {
  private readonly chatGroups = service(ChatGroups)
  private readonly finder = this.part(GroupFinder)
  private readonly known = service(MemberGroupsService)
  loadingCuratedGroups = false
  hasFailed = false
  private displayingCategories: string[] = []

  constructor(instance: ModalInstance<undefined, Group>) {
    super(instance)
    void this.load()
    this.on('event:online', () => {
      if (this.hasFailed) void this.load()
    })
  }

  readonly curatedCategories = this.derived(() =>
    initializeCuratedGroups(
      this.chatGroups.curatedGroups ?? [],
      this.known.userGroupContext?.userGroups ?? [],
    ),
  )

  async load() {
    this.loadingCuratedGroups = true
    this.hasFailed = false
    try {
      this.chatGroups.curatedGroups = await service(GroupsService).findCuratedGroups()
    } catch (error) {
      reportUnlessHttp(error, 'The chat groups on offer cannot be loaded')
      this.hasFailed = true
    } finally {
      this.loadingCuratedGroups = false
    }
  }

  isDisplayingCategory(category: string) {
    return this.displayingCategories.includes(category)
  }

  toggleCategoryDisplay(category: string) {
    this.displayingCategories = this.isDisplayingCategory(category)
      ? this.displayingCategories.filter((name) => name !== category)
      : [...this.displayingCategories, category]
  }

  getGroupDescription({ description }: Group) {
    if (!description || description.length <= LONGEST_DESCRIPTION) return description
    return `${description.slice(0, LONGEST_DESCRIPTION)}...`
  }

  joinCuratedGroup(group: Group) {
    this.modalInstance.close(group)
  }

  /** For groups that are not on offer: a friend has sent it. */
  joinByCode() {
    return this.finder.showJoinGroupByCode(() => this.closeBrowseGroupsModal())
  }

  closeBrowseGroupsModal() {
    this.modalInstance.dismiss()
  }
}
