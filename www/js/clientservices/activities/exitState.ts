import type { StateName, StateParams } from '../../app.routes.ts'
import { service } from '../../foundation/reactive.ts'
import type { Params } from '../../router/addresses.ts'
import { ChangeRefused } from '../../router/change.ts'
import { MemberService } from '../core/memberService.ts'
import { RouterService } from '../shell/routerService.ts'

/** Where an activity leads back to. */
export class ExitState extends MemberService {
  private readonly router = service(RouterService)
  /** Where the member returns to when the activity ends. */
  exitState: StateName | null = this.held('exitState', () => null)
  exitParams: Params | null = this.held('exitParams', () => null)
  mainBackState: string | null = this.held('mainBackState', () => null)

  setExitState<Name extends StateName>(state: Name, params: StateParams[Name]) {
    this.exitState = state
    this.exitParams = params
  }

  clearExitState() {
    this.exitState = null
    this.exitParams = null
  }

  hasExitState() {
    return this.exitState !== null
  }

  /** To the screen that the activity was started for, or Home. Fulfilled also when the member goes elsewhere. */
  async goToExitState() {
    const { exitState, exitParams } = this
    this.clearExitState()
    try {
      // By way of Home: the way back then leads there, and not into the tool again.
      await this.router.go('app.home')
      if (exitState) await this.router.go(exitState, exitParams ?? {})
    } catch (error) {
      if (!(error instanceof ChangeRefused)) throw error
    }
  }

  /** The address that the member came from when a tool's main screen opened. */
  setMainBackState(address: string) {
    this.mainBackState = address
  }

  getMainBackState() {
    return this.mainBackState
  }
}
