import type { StateName } from '../../app.routes.ts'
import { broadcast, once } from '../../foundation/events.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { attribution } from '../../platform/attribution.ts'
import { browser } from '../../platform/browser.ts'
import type { Params } from '../../router/addresses.ts'
import { t } from '../../texts.ts'
import { AccountService } from '../account/accountService.ts'
import { ProfileService } from '../account/profileService.ts'
import { ActivityCatalogue } from '../activities/activityCatalogue.ts'
import { CollectionsService } from '../collections/collectionsService.ts'
import { Environment } from '../core/environmentService.ts'
import { GeneralService } from '../core/generalService.ts'
import { UserContextService } from '../memberSession/userContextService.ts'
import { ExternalActions } from './externalActions.ts'
import { stateCallbackDataMap } from './linkHandlers.ts'
import { OverlayService } from './overlayService.ts'
import { parkedLinks, type LinkData } from './parkedLinks.ts'
import { RouterService } from './routerService.ts'
import { TabsService } from './tabsService.ts'

/** Opened first when a link leads into another tab: the way back then leads there. */
const TAB_HOMES: Partial<Record<string, StateName>> = {
  homeContent: 'app.home',
  toolContent: 'app.tools',
  careteamContent: 'app.careteam-tab',
  communityContent: 'app.communities',
  progressContent: 'app.progress-moodTab',
}
/** They are their tab's first screen themselves, under another name or with a page of their own. */
const OPEN_DIRECTLY: StateName[] = ['app.careteam', 'app.progress-moodTab']

/** Of what screens are given outside their address, a link may only name places. */
const PLACE_PARAMS = ['tab', 'activeTabId', 'backState']

/** After it, what a link has waited for is not to come any more. */
const LONGEST_WAIT = 15_000

/** What mails, pushes and cards lead to. */
export class LinksService extends Service {
  private readonly account = service(AccountService)
  private readonly profile = service(ProfileService)
  private readonly contexts = service(UserContextService)
  private readonly catalogue = service(ActivityCatalogue)
  private readonly collections = service(CollectionsService)
  private readonly environment = service(Environment)
  private readonly general = service(GeneralService)
  private readonly loading = service(OverlayService).loading
  private readonly router = service(RouterService)
  private readonly tabs = service(TabsService)
  /** Runs what a link asks for, as soon as nothing covers the app. Until the start has set it, links stay parked. */
  whenOpen?: (run: () => void) => void
  /** The collection of the next link to one may not be shared any more. */
  disabledAttributionLink = false

  /** The phone has opened the app with an address. */
  handleOpenURL(address: string) {
    if (address.startsWith('hollbrin:')) return this.openURL(address.slice('hollbrin:'.length))
    parkedLinks.parkAddress(address)
    this.checkExternalTriggers()
  }

  /** Opens an address of the app in its own tab, and one of the web over the app. Any other does nothing. */
  openURL(address: string) {
    if (address.startsWith('http')) return browser.openInApp(address)
    const link = this.read(address)
    if (link && this.account.isLoggedIn()) void this.follow(link.name, link.params)
  }

  /** After the start and whenever the member comes back: what has led here, and what was parked meanwhile. */
  async handleDeepLinks() {
    this.checkExternalTriggers()
    const link = await attribution.client?.takeLink().catch(() => undefined)
    if (link?.data) this.handleAttributionLink(link.data)
    if (link?.otherAddress?.startsWith('hollbrin:')) this.handleOpenURL(link.otherAddress)
  }

  /** Follows the links that have waited for the app to be ready. */
  checkExternalTriggers() {
    this.whenOpen?.(() => {
      const address = parkedLinks.takeAddress()
      if (address) this.openURL(address)
      const action = parkedLinks.takeAction()
      if (action) service(ExternalActions).handleExternalLoadAction(action)
      const call = parkedLinks.takeFunction()
      if (call) service(ExternalActions).callFunction(call.name, call.params)
    })
  }

  private handleAttributionLink(data: LinkData & Record<string, unknown>) {
    if (data.ref) void this.validateEmail(String(data.ref))
    if (data.$is_enabled === 'false') this.disabledAttributionLink = true
    if (data.event) parkedLinks.parkEvent(data)
    if (data.function) parkedLinks.parkFunction(data)
    this.checkExternalTriggers()
    const address = data.url ?? data.$deeplink_path
    if (!address) return
    parkedLinks.parkAddress(address)
    this.checkExternalTriggers()
  }

  private async validateEmail(ref: string) {
    try {
      await this.profile.validateEmail(ref)
      broadcast('event:userContextRefreshRequest')
    } catch {
      // The account goes on asking for it.
    }
  }

  /** The values stand as they are written: nothing decodes them. */
  private read(address: string) {
    const inApp = address === '/' ? '/home' : address.replace(/^#/, '')
    const [path = '', ...rest] = (inApp.startsWith('/app') ? inApp : `/app${inApp}`).split('?')
    const found = this.router.match(path)
    // It would tell a member that there is no session, or even that their data is being deleted.
    if (!found || found.name === 'app.login') return undefined
    const { queryParams } = this.router.states.find(({ name }) => name === found.name)!.pattern
    const given = rest
      .join('?')
      .split('&')
      .map((piece) => piece.split('='))
      .filter(([name = '', value]) => value !== undefined && [...queryParams, ...PLACE_PARAMS].includes(name))
    return { name: found.name, params: { ...Object.fromEntries(given), ...found.params } as Params }
  }

  private async follow(name: StateName, params: Params) {
    await this.openTab(name)
    const isDisabled = name === 'app.collection' && this.disabledAttributionLink
    if (isDisabled) this.disabledAttributionLink = false
    const handler = isDisabled
      ? () => this.collections.showCollectionNotAvailable()
      : stateCallbackDataMap[name]
    if (handler)
      return this.loading.showForPromise(
        this.handle(() => handler(params), name === 'app.relax-activityConfig'),
      )
    // A refusal has told the member why.
    await this.router.go(name, params).catch(() => {})
  }

  private async openTab(name: StateName) {
    if (name === 'app.collection') return this.collections.goToCollectionsTab()
    const { view } = this.router.states.find((state) => state.name === name)!
    const isShown = this.tabs.tabs.some((tab) => tab.view === view && !tab.isHidden)
    if (!isShown || view === this.router.baseView || OPEN_DIRECTLY.includes(name)) return
    await this.router.go(TAB_HOMES[view!]!).catch(() => {})
  }

  private async handle(open: () => Promise<unknown>, isOfExercise: boolean) {
    if (!(await this.hasData(isOfExercise)))
      return this.general.showToast(t('DEEP_LINK_ERROR'), false, 'bottom')
    try {
      await open()
    } catch (reason) {
      if (reason === 'PATH_DAY_LOCKED') this.general.showToast(t('PATH_DAY_NOT_UNLOCKED'), true, 'bottom')
      else if (reason) console.warn('A link leads nowhere:', reason)
    }
  }

  /** Fulfilled when the user context and the exercises that the link needs are there, or when they will not come. */
  private hasData(needsExercises: boolean) {
    return new Promise<boolean>((resolve) => {
      const giveUp = () => resolve(false)
      this.contexts.onceUserContextInitialized(() => {
        if (needsExercises) this.catalogue.onceMeditationActivitiesSet(() => resolve(true))
        else resolve(true)
      })
      if (!this.environment.isOnline()) giveUp()
      once('event:userContextInitFailed', giveUp)
      once('event:offline', giveUp)
      setTimeout(giveUp, LONGEST_WAIT)
    })
  }
}
