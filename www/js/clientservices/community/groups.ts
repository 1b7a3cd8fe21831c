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
  /** With it, others join a chat group. */
  code?: string
  members?: number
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
}

/** What is attached to a post: rows such as `type` Image with its `url`. */
export interface GroupPostData {
  name: string
  value: string
}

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
