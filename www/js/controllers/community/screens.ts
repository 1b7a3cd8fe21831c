import CommunityTab from '../../../views/community/community-tab.vue'
import Community from '../../../views/community/community.vue'
import CommunitiesHelp from '../../../views/community/communities.help.vue'
import CreatePost from '../../../views/community/community.create-post.vue'
import PostDetails from '../../../views/community/community-post-details.vue'
import CommunitiesNotifications from '../../../views/community/communities.notifications.vue'
import GroupPosts from '../../../views/community/groups.posts.vue'
import GroupsProfile from '../../../views/community/groups.profile.vue'
import GroupsUsers from '../../../views/community/groups.users.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { CommunitiesHelpCtrl } from './communitiesHelpCtrl.ts'
import { CommunityCreatePostCtrl } from './communityCreatePostCtrl.ts'
import { CommunityPostDetailsCtrl } from './communityPostDetailsCtrl.ts'
import { CommunitiesNotificationsCtrl } from './communitiesNotificationsCtrl.ts'
import { CommunityCtrl } from './communityCtrl.ts'
import { CommunityTabCtrl } from './communityTabCtrl.ts'
import { GroupPostsCtrl } from './groupPostsCtrl.ts'
import { GroupsProfileCtrl } from './groupsProfileCtrl.ts'
import { GroupsUsersCtrl } from './groupsUsersCtrl.ts'

export const screens = {
  'app.communities': screen(CommunityTab, CommunityTabCtrl),
  'app.groups': screen(CommunityTab, CommunityTabCtrl),
  'app.communities-posts': screen(Community, CommunityCtrl),
  'app.communities-help': screen(CommunitiesHelp, CommunitiesHelpCtrl),
  'app.communities-create-post': screen(CreatePost, CommunityCreatePostCtrl),
  'app.communities-post-comments': screen(PostDetails, CommunityPostDetailsCtrl),
  'app.groups-help': screen(CommunitiesHelp, CommunitiesHelpCtrl),
  'app.communities-notifications': screen(CommunitiesNotifications, CommunitiesNotificationsCtrl),
  'app.community-profile': screen(GroupsProfile, GroupsProfileCtrl),
  'app.groups-profile': screen(GroupsProfile, GroupsProfileCtrl),
  'app.group-posts': screen(GroupPosts, GroupPostsCtrl),
  'app.groups-post-comments': screen(PostDetails, CommunityPostDetailsCtrl),
  'app.groups-users': screen(GroupsUsers, GroupsUsersCtrl),
  'app.therapy-therapist-posts': screen(GroupPosts, GroupPostsCtrl),
} satisfies Screens
