import type { Controller } from '../../foundation/controller.ts'
import { broadcast, on } from '../../foundation/events.ts'
import type { PagedList } from '../core/pagedList.ts'
import {
  isSameItem,
  type GroupPost,
  type GroupPostComment,
  type GroupPostData,
  type PostOrComment,
} from './groups.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    /** The member has written or changed a post, and the server has it. */
    'event:postSaved': { post: GroupPost; postData: GroupPostData[]; isNew: boolean }
    /** The member has answered to a post, and the server has it. */
    'event:commentSaved': GroupPostComment
    /** A post or comment has another text, more likes or more comments. */
    'event:postChanged': { item: PostOrComment; changes: Partial<GroupPost> }
    /** They were deleted, reported, or come from somebody whom the member has muted. */
    'event:postsGone': (item: PostOrComment) => boolean
    /** A message has gone to a coach. */
    'event:messagedCareTeam': undefined
  }
}

export function changePost(item: PostOrComment, changes: Partial<GroupPost>) {
  broadcast('event:postChanged', { item, changes })
}

export function removePosts(isIt: (item: PostOrComment) => boolean) {
  broadcast('event:postsGone', isIt)
}

/** The same post may stand in several lists, also on screens that are kept: each follows what the member does to it. */
export function followPosts<Item extends PostOrComment>(
  screen: Controller,
  list: Pick<PagedList<Item>, 'find' | 'change' | 'remove'>,
) {
  screen.onEnd(
    on('event:postChanged', ({ item, changes }) => {
      const shown = list.find(item.id)
      if (shown && isSameItem(item)(shown)) list.change(item.id, changes as Partial<Item>)
    }),
  )
  screen.onEnd(on('event:postsGone', (isIt) => void list.remove(isIt)))
}
