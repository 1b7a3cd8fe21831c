import { AccountService } from '../../clientservices/account/accountService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { service } from '../../foundation/reactive.ts'
import { HelpCtrl } from '../shared/helpCtrl.ts'

/** Says how to breathe along, and leads on to the exercise as it was set up. */
export class BreatheHelpCtrl extends HelpCtrl {
  confirm() {
    void service(AccountService).setUserPreference('completed_breathe_intro', 'true')
    const { cycleLength, bgAudioSource, meditationMode, breathingSounds, src } = this.state.params
    const params = { cycleLength, bgAudioSource, meditationMode, breathingSounds, src }
    void service(NavigationService).navigate('app.breathe-exercise', params, { replace: true })
  }
}
