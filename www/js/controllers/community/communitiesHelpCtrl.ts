import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { service } from '../../foundation/reactive.ts'
import { HelpCtrl } from '../shared/helpCtrl.ts'

/** The rules of the communities. Where they are due, the member accepts them and goes on to where they wanted. */
export class CommunitiesHelpCtrl extends HelpCtrl {
  slide = 0

  confirm() {
    const today = new Date().toISOString().slice(0, 10)
    void service(PreferencesService).setUserPreference('last_viewed_community_rules', today)
    const { groupId, order, postId, previousTab } = this.state.params
    const seen = 'viewed_community_rules'
    if (this.state.name === 'app.groups-help') this.goOn(seen, 'app.group-posts', { groupId, order })
    else if (postId) this.goOn(seen, 'app.communities-post-comments', { postId, previousTab })
    else this.goOn(seen, 'app.communities-posts', { groupId, order })
  }
}
