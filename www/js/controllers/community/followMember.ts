import { AccountService } from '../../clientservices/account/accountService.ts'
import type { PostOrComment } from '../../clientservices/community/groups.ts'
import { PostActions } from '../../clientservices/community/postActions.ts'
import type { PagedList } from '../../clientservices/core/pagedList.ts'
import type { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'

/** What the member has written takes on their new name or picture at once, where it shows. */
export function followMember<Item extends PostOrComment>(
  screen: Controller,
  list: Pick<PagedList<Item>, 'entries' | 'change'>,
  isWanted = () => true,
) {
  const account = service(AccountService)
  const face = () => {
    const { publicName, avatar } = account.getAccountUser().user ?? {}
    return [publicName, avatar]
  }
  const show = ([creatorNickname, creatorAvatar]: (string | null | undefined)[]) => {
    if (!creatorNickname || !isWanted()) return
    const own = list.entries.filter((item) => service(PostActions).isPostOwner(item))
    for (const { id } of own) list.change(id, { creatorNickname, creatorAvatar } as Partial<Item>)
  }
  screen.watch(face, show)
}
