import CommunitiesHelp from '../../../views/community/communities.help.vue'
import GroupPosts from '../../../views/community/groups.posts.vue'
import GroupsUsers from '../../../views/community/groups.users.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { CommunitiesHelpCtrl } from './communitiesHelpCtrl.ts'
import { GroupPostsCtrl } from './groupPostsCtrl.ts'
import { GroupsUsersCtrl } from './groupsUsersCtrl.ts'

export const screens = {
  'app.communities-help': screen(CommunitiesHelp, CommunitiesHelpCtrl),
  'app.groups-help': screen(CommunitiesHelp, CommunitiesHelpCtrl),
  'app.group-posts': screen(GroupPosts, GroupPostsCtrl),
  'app.groups-users': screen(GroupsUsers, GroupsUsersCtrl),
  'app.therapy-therapist-posts': screen(GroupPosts, GroupPostsCtrl),
} satisfies Screens
