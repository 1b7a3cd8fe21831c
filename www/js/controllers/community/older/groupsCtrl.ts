import { AccountService } from '../../../clientservices/account/accountService.ts'
import { MemberGroupsService } from '../../../clientservices/community/memberGroupsService.ts'
import { FEATURE_FLAGS, FeatureService } from '../../../clientservices/core/featureService.ts'
import { service } from '../../../foundation/reactive.ts'
import { t } from '../../../texts.ts'
import { CommunityTabCtrl } from '../communityTabCtrl.ts'
import { GroupFinder } from '../groupFinder.ts'

/** The Community tab in an older form, which finds groups in more ways. */
export class GroupsCtrl extends CommunityTabCtrl {
  readonly finder = this.part(GroupFinder)

  /** There is something to choose between. */
  showTabHeader() {
    const { SOCIAL_COMMUNITIES, SOCIAL_GROUPS } = FEATURE_FLAGS
    return [SOCIAL_COMMUNITIES, SOCIAL_GROUPS].every((flags) =>
      service(FeatureService).isAnyFeatureEnabled(flags),
    )
  }

  getUserNickname() {
    return service(AccountService).getAccountUser().user?.publicName ?? ''
  }

  /** What the member has written in the communities, and how others like it. */
  getUserCounts() {
    const { userLikes = 0, userShares = 0 } = service(MemberGroupsService).publicGroupContext ?? {}
    return `${t('ARIA_LIKES_COUNT', { count: userLikes })} · ${t('POSTS')}: ${userShares}`
  }
}
