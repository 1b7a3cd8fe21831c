import { authorPicture } from '../../helpers/authors.ts'
import type { User } from './accountUser.ts'

/** Accounts of our own staff, by user id. */
const STAFF_AVATARS: Record<number, string> = { 2: 'hollbrin', 3: 'hollbrin' }

/** The letter or name of a person's avatar, or the address of a picture. */
export function getAvatarCharacter(avatar: User['avatar'], userId: number, hollbrin = false) {
  const staffAvatar = STAFF_AVATARS[userId]
  if (staffAvatar) return staffAvatar
  if (hollbrin) return 'hollbrin'
  if (!avatar && userId) return String.fromCharCode(97 + (userId % 26))
  return avatar ?? ''
}

interface Post {
  creatorId: number
  creatorAvatar?: string | null
  hollbrin?: boolean
}

/** The style class of the avatar beside a post or comment. */
export function getPostAvatar(post?: Post) {
  return post ? `avatar_${getAvatarCharacter(post.creatorAvatar, post.creatorId, post.hollbrin)}` : ''
}

/** The picture of whoever has written a post or started a group. */
export const creatorPicture = ({ creatorAvatar, creatorId, hollbrin }: Post) =>
  authorPicture(getAvatarCharacter(creatorAvatar, creatorId, hollbrin))

/** Of the member, or of somebody whose profile is open. */
export const getUserAvatar = (user?: Pick<User, 'id' | 'avatar' | 'hollbrin'>) =>
  user ? getAvatarCharacter(user.avatar, user.id, user.hollbrin) : ''
