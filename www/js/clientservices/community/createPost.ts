import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { SkillsService } from '../activities/skillsService.ts'
import type { SubGoal } from '../goals/goal.ts'
import type { Group, GroupPostData } from './groups.ts'
import './postEvents.ts'
import { PostsService } from './postsService.ts'

/** What hangs on a post: a step that the member has done, or a picture. */
export interface SharingData {
  Experiment?: SubGoal
  /** `isOnTheWeb`: it has an address of its own, and was not uploaded. */
  Image?: { url: string; isOnTheWeb?: boolean }
}

export interface PostToCreate {
  /** On a profile, posts of any group can be edited: then its id is enough. */
  group: Pick<Group, 'id'> & Partial<Pick<Group, 'groupType'>>
  text: string
  sharingData?: SharingData
  /** Of the post that it changes. */
  postId?: number
  /** By which it is known again after a lost reply. */
  localId?: string
}

/** Every new or changed post takes this way, and the kind of its group says what follows. */
export async function createPost({ group, text, sharingData = {}, postId, localId }: PostToCreate) {
  const postData = rowsOf(sharingData)
  const posts = service(PostsService)
  const post = await posts.createGroupPost(group.id, text, postData, { postId, localId })
  if (postId) posts.clearCachedPost(postId)
  // The hope board asks for what it shows: the server makes the addresses of its pictures.
  if (group.groupType !== 'PERSONAL') broadcast('event:postSaved', { post, postData, isNew: !postId })
  if (group.groupType === 'COMMUNITY') void service(SkillsService).checkForLevelUp()
  if (group.groupType === 'COACH' || group.groupType === 'CARE_TEAM')
    setTimeout(() => broadcast('event:messagedCareTeam'), 500)
  return post
}

function rowsOf({ Experiment, Image }: SharingData): GroupPostData[] {
  const version = { name: 'version', value: '1' }
  if (Experiment)
    return [
      { name: 'type', value: 'Experiment' },
      version,
      { name: 'data', value: JSON.stringify(Experiment) },
    ]
  if (!Image) return []
  const place = Image.isOnTheWeb
    ? { name: 'imageURL', value: Image.url }
    : { name: 'path', value: new URL(Image.url).pathname.slice(1) }
  return [{ name: 'type', value: 'Image' }, version, place]
}
