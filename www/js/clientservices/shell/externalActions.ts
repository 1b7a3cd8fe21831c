import { reportCaught } from '../../foundation/errors.ts'
import { once } from '../../foundation/events.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { showPrivacyPolicy, showTermsOfService } from '../../helpers/legalPages.ts'
import { AccountService } from '../account/accountService.ts'
import { AppRatingService } from '../account/appRatingService.ts'
import { GeneralService } from '../core/generalService.ts'
import { UserContextService } from '../memberSession/userContextService.ts'
import { NavigationService } from './navigationService.ts'
import { ShellService } from './shellService.ts'
import { ToolShortcutsService } from './toolShortcutsService.ts'

/** What a link, a push or a card asks for. The other members are the event's own. */
export interface ExternalAction {
  id: string
  [detail: string]: unknown
}

type Functions = Record<string, (...given: string[]) => unknown>

const EXTERNAL_EVENTS = [
  'addToHopeBoard',
  'showGroupSessionSignupModal',
  'checkPathMotivationProgress',
  'reInitGroupPostsCtrl',
  'reloadCareTeamPosts',
  'webResume',
]

/**
 * The one gate for what comes from outside: beside opening a screen by its address, it can set off what is
 * listed here. Anything else is ignored and reported.
 */
export class ExternalActions extends Service {
  private readonly account = service(AccountService)
  private readonly contexts = service(UserContextService)
  private readonly rating = service(AppRatingService)
  private readonly general = service(GeneralService)
  private readonly navigation = service(NavigationService)
  private readonly shell = service(ShellService)
  private readonly tools = service(ToolShortcutsService)

  /** They open a member's screens, and do nothing while nobody is signed in. */
  private readonly forMembers: Functions = {
    goToAccount: () => this.shell.goToAccount(),
    goToActivity: (activity) => this.tools.goToActivity(activity!),
    goToCareteamTab: () => this.shell.goToCareteamTab(),
    goToCommunities: () => this.shell.goToCommunities(),
    goToCommunity: (name) => this.tools.goToCommunity(name!),
    goToCommunityById: (id) => this.tools.goToCommunityById(id!),
    goToExplore: () => this.shell.goToExplore(),
    goToGoals: () => this.navigation.goToGoals(),
    goToHabits: () => this.navigation.goToHabits(),
    goToPaths: () => this.shell.goToPaths(),
    goToPersonalFeed: (content, type, backState) => this.shell.goToPersonalFeed(content, type, backState),
    goToRelax: () => this.navigation.goToRelax(),
    goToThoughts: () => this.navigation.goToThoughts(),
    goToToday: () => this.shell.goToToday(),
    goToTools: () => this.shell.goToTools(),
  }
  private readonly forAnybody: Functions = {
    forceAppRatingPrompt: () => this.rating.forceAppRatingPrompt(),
    shareTarnwick: () => this.shell.shareTarnwick(),
    showPrivacyPolicy,
    showTermsOfService,
  }
  private readonly onlyFrom: Record<'link' | 'card', Functions> = {
    link: { navigateToActivity: (activity) => this.tools.navigateToActivity(activity!) },
    card: {
      goToCrisisInformation: () => this.shell.goToCrisisInformation(),
      goToProgress: () => this.shell.goToProgress(),
      viewHelp: () => this.shell.viewHelp(),
    },
  }

  /** The parameters are joined by commas, as links and cards bring them. */
  callFunction(name: string, params = '', source: 'link' | 'card' = 'link') {
    const forMembers = { ...this.forMembers, ...this.onlyFrom[source] }
    const functions = this.account.isLoggedIn() ? { ...forMembers, ...this.forAnybody } : this.forAnybody
    if (Object.hasOwn(functions, name)) void functions[name]!(...(params ? params.split(',') : []))
    else if (!Object.hasOwn(forMembers, name)) refuse(source, `function ${name}`)
  }

  /** Raises the event that a push or link asks for, once the member's user context is there. */
  handleExternalLoadAction(action: ExternalAction) {
    const raise = () => void setTimeout(() => this.raiseEvent(action))
    if (this.contexts.retrievedUserContext && this.account.isLoggedIn()) raise()
    else once('event:userContextInitialized', raise)
  }

  raiseEvent(action: ExternalAction, source: 'link' | 'card' = 'link') {
    if (EXTERNAL_EVENTS.includes(action.id)) this.general.broadcastEvent(action.id, action)
    else refuse(source, `event ${action.id}`)
  }
}

function refuse(source: string, wish: string) {
  reportCaught(new Error(`A ${source} asks for the ${wish.slice(0, 80)}, which is not open to it`))
}
