import { service } from '../../foundation/reactive.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { MemberService } from '../core/memberService.ts'
import type { GroupPost, GroupPostComment } from './groups.ts'

const MINUTE = 60_000

/** How long the member's own lists need no new request. */
const LIFETIMES = { shares: 5 * MINUTE, likes: MINUTE, comments: MINUTE }
type ListName = keyof typeof LIFETIMES

interface KeptList {
  /** Of the page that was asked for last, also another member's. */
  offset: number
  entries?: unknown[]
  freshUntil: number
}

/** What a member has written and liked, page by page, for profiles. */
export class MemberPosts extends MemberService {
  private readonly authHttp = service(AuthHttp)
  /** Only the member's own. */
  lists: Partial<Record<ListName, KeptList>> = this.held('lists', () => ({}))

  getShares(limit: number, offset: number, otherUserId?: number) {
    return this.find<GroupPost>('shares', limit, offset, otherUserId)
  }

  getLikes(limit: number, offset: number, otherUserId?: number) {
    return this.find<GroupPost>('likes', limit, offset, otherUserId)
  }

  getComments(limit: number, offset: number, otherUserId?: number, force = false) {
    if (force) this.drop('comments')
    return this.find<GroupPostComment>('comments', limit, offset, otherUserId)
  }

  /** The member has changed what stands there. */
  drop(name: ListName) {
    delete this.lists[name]
  }

  private async find<Entry>(name: ListName, limit: number, offset: number, userId?: number) {
    const kept = this.lists[name]
    const isKept = kept?.entries && kept.offset === offset && Date.now() <= kept.freshUntil
    if (userId === undefined && isKept) return kept.entries as Entry[]
    if (kept) kept.offset = offset
    const params = { limit, offset, userId }
    const entries = await this.authHttp.getList<Entry>(`/groups/${name}`, { params })
    if (userId === undefined) this.lists[name] = { offset, entries, freshUntil: Date.now() + LIFETIMES[name] }
    return entries
  }
}
