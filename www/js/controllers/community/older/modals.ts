import CreatePost from '../../../../views/community/older/communities.createPost.modal.vue'
import ShareStep from '../../../../views/community/older/groups.experiment.modal.vue'
import { createModal } from '../../../overlays/createModal.ts'
import { modal } from '../../../overlays/modal.ts'
import { CreatePostModalCtrl } from '../createPostModalCtrl.ts'
import { ShareStepCtrl } from '../shareStepCtrl.ts'

export const olderCreatePostModal = createModal({
  modalId: 'CreatePostModal',
  load: () => Promise.resolve(modal(CreatePost, CreatePostModalCtrl)),
})

export const olderShareStepModal = createModal({
  modalId: 'ExperimentModal',
  ignoreStatusBar: true,
  load: () => Promise.resolve(modal(ShareStep, ShareStepCtrl)),
})
