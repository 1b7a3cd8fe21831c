import type { Group } from '../../clientservices/community/groups.ts'
import { GroupsService } from '../../clientservices/community/groupsService.ts'
import { HttpFailure } from '../../clientservices/core/httpReply.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { ModalCtrl, type ModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { t, type TextKey } from '../../texts.ts'
import { nicknameFault } from './nickname.ts'

/** The owner changes the name of a chat group, and who can find it. */
export class EditGroupCtrl extends ModalCtrl<Group> {
  name = this.modalInstance.data.name
  description = this.modalInstance.data.description ?? ''
  searchable = this.modalInstance.data.searchable ?? false
  groupError?: string
  editingGroup = false

  constructor(instance: ModalInstance<Group>) {
    super(instance)
    this.watch(
      () => this.name,
      () => (this.groupError = undefined),
    )
  }

  async editGroup() {
    const name = this.name.trim()
    // It goes with every change of the group.
    const nickname = (this.modalInstance.data.nickname ?? '').trim()
    const fault: TextKey | undefined = name
      ? nicknameFault(nickname, 'CREATE_GROUP_NO_NICKNAME')
      : 'CREATE_GROUP_NO_NAME'
    this.groupError = fault && t(fault)
    if (fault || this.editingGroup) return
    this.editingGroup = true
    const { searchable } = this
    const description = searchable && this.description.trim() ? this.description : undefined
    try {
      const changes = { name, nickname, description, searchable }
      await service(GroupsService).editGroup(this.modalInstance.data.id, changes)
      this.modalInstance.close()
    } catch (error) {
      const isTaken = error instanceof HttpFailure && error.status === 409
      tellFailure(error, t(isTaken ? 'GROUP_CONFLICT_ERROR' : 'UPDATE_GROUP_ERROR'))
    } finally {
      this.editingGroup = false
    }
  }

  closeEditGroupModal() {
    this.modalInstance.dismiss()
  }
}
