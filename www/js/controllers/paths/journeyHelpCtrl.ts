import type { StateParams } from '../../app.routes.ts'
import { AccountService } from '../../clientservices/account/accountService.ts'
import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { PathService } from '../../clientservices/paths/pathService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { BACK_PRIORITY } from '../../foundation/backButton.ts'
import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { escapeMarkup } from '../../helpers/escapeMarkup.ts'
import { hasText, t, type TextKey } from '../../texts.ts'

/** These stand in tabs of their own, outside the history of this one. */
const OTHER_TABS = ['app.home', 'app.careteam']

type Params = StateParams['app.journey-help']

/** Introduces a journey before the member first enters it. It ends with a choice, and is then never shown again. */
export class JourneyHelpCtrl extends ScreenCtrl<Params> {
  private readonly account = service(AccountService)
  private readonly preferences = service(PreferencesService)
  private readonly navigation = service(NavigationService)
  private readonly pathId = Number(this.state.params.pathId)
  private readonly name = this.account.getAccountUser().user?.name ?? ''
  readonly slides = [1, 2, 3, 4].filter((number) => hasText(this.keyOf(number)))
  slide = 0

  constructor(state: ScreenState<Params>) {
    super(state)
    // Where there is nothing to choose, the way back stays open.
    if (this.slides.length > 0) this.onBackButton(BACK_PRIORITY.tools, () => {})
  }

  get picture() {
    return service(PathService).getPathImage(this.pathId)
  }

  getHelpText(number: number) {
    return t(this.keyOf(number)).replace('%%REPLACE_NAME%%', () => escapeMarkup(this.name))
  }

  goToNext() {
    this.slide++
  }

  /** To the screen that the member wanted to see. */
  finish() {
    this.markSeen()
    const { nextState, nextStateParams } = this.state.params
    if (nextState) void this.navigation.navigate(nextState, nextStateParams ?? {}, { replace: true })
    else void this.navigation.navigate('app.path', { pathId: this.pathId }, { replace: true })
  }

  optOut() {
    this.markSeen()
    const backState = this.state.params.backState
    if (backState && OTHER_TABS.includes(backState)) void this.navigation.navigate(backState)
    else if (!backState || !this.navigation.backToState(backState)) this.navigation.goBack()
  }

  private markSeen() {
    this.preferences.setUserPreference(`completed_journey_intro_${this.pathId}`, 'true')
    broadcast('event:completedJourneyIntro')
  }

  private keyOf(number: number) {
    return `JOURNEY_${this.pathId}_HELP_${number}` as TextKey
  }
}
