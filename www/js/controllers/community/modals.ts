import ChooseAvatar from '../../../views/community/communities.chooseAvatar.modal.vue'
import ShareStep from '../../../views/community/community.create-goal-post.modal.vue'
import CreatePost from '../../../views/community/community.create-post.modal.vue'
import EditComment from '../../../views/community/older/communities.editComment.modal.vue'
import BrowseGroups from '../../../views/community/groups.browseGroups.modal.vue'
import EditGroup from '../../../views/community/groups.editGroup.modal.vue'
import JoinGroup from '../../../views/community/groups.joinGroup.modal.vue'
import Report from '../../../views/community/groups.report.modal.vue'
import Nickname from '../../../views/community/groups.updateNickname.modal.vue'
import { modal } from '../../overlays/modal.ts'
import { BrowseGroupsCtrl } from './browseGroupsCtrl.ts'
import { ChooseAvatarCtrl } from './chooseAvatarCtrl.ts'
import { CommunityEditNicknameModalCtrl } from './communityEditNicknameModalCtrl.ts'
import { CreatePostModalCtrl } from './createPostModalCtrl.ts'
import { EditGroupCtrl } from './editGroupCtrl.ts'
import { JoinGroupCtrl } from './joinGroupCtrl.ts'
import { EditCommentCtrl } from './older/editCommentCtrl.ts'
import { ReportCtrl } from './reportCtrl.ts'
import { ShareStepCtrl } from './shareStepCtrl.ts'

export const avatar = modal(ChooseAvatar, ChooseAvatarCtrl)
export const browseGroups = modal(BrowseGroups, BrowseGroupsCtrl)
export const createPost = modal(CreatePost, CreatePostModalCtrl)
export const editComment = modal(EditComment, EditCommentCtrl)
export const editGroup = modal(EditGroup, EditGroupCtrl)
export const joinGroup = modal(JoinGroup, JoinGroupCtrl)
export const nickname = modal(Nickname, CommunityEditNicknameModalCtrl)
export const report = modal(Report, ReportCtrl)
export const shareStep = modal(ShareStep, ShareStepCtrl)
