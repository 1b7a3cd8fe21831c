import { isComment, type PostOrComment } from '../../../clientservices/community/groups.ts'
import { t } from '../../../texts.ts'
import { CommunityPostDetailsCtrl } from '../communityPostDetailsCtrl.ts'
import { getPostTitle } from '../postText.ts'
import { COMMENT_ACTIONS } from '../postTiles.ts'

/** A post with its comments, in a plainer form. */
export class GroupPostCommentsCtrl extends CommunityPostDetailsCtrl {
  getCommentPostTitle() {
    return this.post ? getPostTitle(this.post) : `${t('LOADING')}...`
  }

  getActions(item: PostOrComment) {
    if (isComment(item)) return this.tiles.getActions(item, undefined, COMMENT_ACTIONS)
    return this.tiles.getActions(item, this.postDataObjects[item.id])
  }
}
