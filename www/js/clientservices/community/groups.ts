/** Every place where people write to each other. */
export interface Group {
  id: number
  /** PERSONAL: the hope board. COACH and CLIENT: the chats with a coach and with a therapist. */
  groupType:
    'COMMUNITY' | 'GROUP' | 'PERSONAL' | 'CLIENT' | 'COACH' | 'CARE_TEAM' | 'RANDOM' | 'GROUP_SESSION'
  name: string
  description?: string
  private?: boolean
  /** The owner; in a chat with the care team, the practitioner. */
  creatorId: number
  creatorAvatar?: string | null
  hollbrin?: boolean
  /** The member's own name in this chat group. */
  nickname?: string
  /** With it, others join a chat group. */
  code?: string
  /** Can be found by others; all of its members may invite. */
  searchable?: boolean
  members?: number
  /** Offered to everybody, under these names, which are parted by semicolons. */
  curated?: boolean
  curatedCategories?: string
  /** The community that stands out. */
  featured?: boolean
  images?: { width: number; image: string }[]
  imageUrl?: string
}

/** A post, or a message of a chat. */
export interface GroupPost {
  id: number
  groupId: number
  /** The text. */
  title: string
  /** 0: an automated message. */
  creatorId: number
  /** Missing when the account was deleted. */
  creatorNickname?: string | null
  creatorAvatar?: string | null
  hollbrin?: boolean
  createdAt: number
  ups: number
  score: number
  comments: number
  pinned?: boolean
  /** By which the phone of its author has named it. Only the author gets it. */
  localId?: string
}

export interface GroupPostComment extends Omit<GroupPost, 'comments' | 'pinned'> {
  groupPostId: number
}

/** What others can like, report and answer. Posts and comments have ids of their own each. */
export type PostOrComment = GroupPost | GroupPostComment

export const isComment = (item: PostOrComment): item is GroupPostComment => 'groupPostId' in item

export const isSameItem = (item: PostOrComment) => (other: PostOrComment) =>
  other.id === item.id && isComment(other) === isComment(item)

/** What is attached to a post: rows such as `type` Image with its `url`. */
export interface GroupPostData {
  name: string
  value: string
}

export interface Vote {
  postId?: number
  postCommentId?: number
  groupId: number
  up: boolean
  recordedAt: number
}

/** Of the server: a page of posts with what is attached to them, and which of them the member likes. */
export interface GroupPostsReply {
  groupPostsContext: { groupPosts: GroupPost[]; groupPostData: (GroupPostData & { postId: number })[] }
  userVotes: Vote[]
}

export interface PublicGroupContext {
  publicGroups: Group[]
  userLikes: number
  userShares: number
}

/** How many write at the moment, and what they have written. */
export interface GroupChatContext extends Partial<GroupPostsReply['groupPostsContext']> {
  usersTyping?: number
}

/** In these, the newest post stands at the bottom, and there is something live. */
export const isCareTeamChat = (groupType?: string) =>
  ['GROUP', 'CLIENT', 'COACH', 'CARE_TEAM'].includes(groupType ?? '')

/** Members hear everybody there, whomever they have hidden elsewhere. */
export const isWithCareTeam = (groupType?: string) =>
  ['CLIENT', 'COACH', 'CARE_TEAM'].includes(groupType ?? '')

export interface UserGroupsContext {
  userGroups: Group[]
  pendingInvites: { userGroup: Group }[]
}

export interface NotificationContext {
  notifications: SocialNotification[]
}

export interface SocialNotification {
  type: 'REPLY' | 'POST_LIKE' | 'COMMENT' | 'COMMENT_LIKE'
  read: boolean
  groupId: number
  postId: number
  /** Seconds since 1970, as text. */
  creationDate: string
  total: number
  text: string
}

/** The member's private chat with one of the care team. */
export interface PractitionerChat {
  groupId: number
  practitionerId: number
}

/** The key of its name in the app's texts, where they have it. */
export const communityKey = (name: string) =>
  `COMMUNITY_${name}`
    .replaceAll(' ', '_')
    .replace(/[^A-Za-z0-9_]/g, '')
    .toUpperCase()
