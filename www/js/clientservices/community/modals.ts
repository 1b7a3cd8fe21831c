import { createModal } from '../../overlays/createModal.ts'

const load = () => import('../../controllers/community/modals.ts')

/** For a member who has no nickname of their own choice yet, or wants another. Answers the new one. */
export const nicknameModal = createModal({
  modalId: 'UpdateNicknameModal',
  ignoreStatusBar: true,
  load: async () => (await load()).nickname,
})

/** The member's picture in communities. Fulfilled once the server has another one. */
export const avatarModal = createModal({
  modalId: 'ToolsModal',
  load: async () => (await load()).avatar,
})

/** For the owner of a chat group: its name, and who can find it. */
export const editGroupModal = createModal({
  modalId: 'EditGroupModal',
  ignoreStatusBar: true,
  load: async () => (await load()).editGroup,
})

/** Asks what is wrong with a post or a comment, and reports it. */
export const reportModal = createModal({
  modalId: 'ReportModal',
  ignoreStatusBar: true,
  load: async () => (await load()).report,
})

/** Lets the member choose one of the steps that they have done. */
export const shareStepModal = createModal({
  modalId: 'ExperimentModal',
  ignoreStatusBar: true,
  load: async () => (await load()).shareStep,
})

/** Lets the member write a post for a community, or change one of their own. Fulfilled once the server has it. */
export const createPostModal = createModal({
  modalId: 'CreatePostModal',
  load: async () => (await load()).createPost,
})

/** Lets the member change one of their comments. */
export const editCommentModal = createModal({
  modalId: 'EditCommentModal',
  load: async () => (await load()).editComment,
})

/** The chat groups on offer. Answers the one that the member wants to join. */
export const browseGroupsModal = createModal({
  modalId: 'BrowseGroupsModal',
  load: async () => (await load()).browseGroups,
})

/** For a member who was given the code of a chat group. Answers the group that they have joined. */
export const joinGroupModal = createModal({
  modalId: 'JoinGroupModal',
  ignoreStatusBar: true,
  load: async () => (await load()).joinGroup,
})
