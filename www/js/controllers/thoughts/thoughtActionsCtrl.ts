import RenamePopup from '../../../views/thoughts/thoughts.rename.popup.vue'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { requireNetwork } from '../../clientservices/core/requireNetwork.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import type { ThoughtRecord } from '../../clientservices/thoughts/thought.ts'
import { isSaved } from '../../clientservices/thoughts/thoughtIds.ts'
import { service } from '../../foundation/reactive.ts'
import { menu } from '../../overlays/menu.ts'
import { t } from '../../texts.ts'
import { ThoughtLaunchCtrl } from './thoughtLaunchCtrl.ts'

const LONGEST_TITLE = 64

/** Renames and deletes what the member has written. */
export abstract class ThoughtActionsCtrl extends ThoughtLaunchCtrl {
  protected readonly general = service(GeneralService)
  renamePopupData = { title: '' }

  showActions(thought: ThoughtRecord) {
    this.overlays.actionSheet.show({
      titleText: thought.title,
      ...menu([
        { text: t('RENAME'), icon: 'edit', run: () => this.renameThought(thought) },
        { text: t('DELETE'), icon: 'trash', isDeletion: true, run: () => this.archiveThought(thought) },
      ]),
    })
  }

  get titleError() {
    const { length } = this.renamePopupData.title
    if (length === 0) return t('GENERIC_ERROR_REQUIRED_FIELD')
    return length > LONGEST_TITLE ? t('THOUGHT_TITLE_LENGTH_ERROR') : undefined
  }

  renameThought(thought: ThoughtRecord) {
    this.renamePopupData = { title: thought.title }
    void this.overlays.popup.show({
      template: RenamePopup,
      vm: this,
      buttons: [
        { text: t('CANCEL'), type: 'button-cancel' },
        {
          text: t('SAVE'),
          onTap: (event) => {
            if (this.titleError) event.preventDefault()
            else this.audio.updateThoughtTitle(thought.id, this.renamePopupData.title)
          },
        },
      ],
    })
  }

  async archiveThought(thought: ThoughtRecord) {
    if (!(await this.overlays.confirmDeletion(t('THOUGHTS_REMOVE_PROMPT')))) return
    if (isSaved(thought) && !requireNetwork('THOUGHTS_REMOVE_OFFLINE_PROMPT')) return
    try {
      await this.audio.archiveThought(thought.id)
    } catch (error) {
      tellFailure(error, t('GENERIC_ERROR'), (text) => this.general.showToast(text))
    }
  }
}
