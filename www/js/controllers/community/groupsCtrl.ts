import { FEATURE_FLAGS, FeatureService } from '../../clientservices/core/featureService.ts'
import { service } from '../../foundation/reactive.ts'
import { CommunityTabCtrl } from './communityTabCtrl.ts'
import { GroupFinder } from './groupFinder.ts'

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
}
