import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { ShellService } from '../../clientservices/shell/shellService.ts'
import { BACK_PRIORITY } from '../../foundation/backButton.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { CollectionsCtrl } from './collectionsCtrl.ts'
import { exploreTabs, getTabById } from './exploreTabs.ts'
import { ToolsCtrl } from './toolsCtrl.ts'

/** The Explore tab's first screen: the collections, or the tools. */
export class ExploreCtrl extends ScreenCtrl {
  private readonly navigation = service(NavigationService)
  private readonly router = service(RouterService)
  private readonly shell = service(ShellService)
  readonly tabs = exploreTabs
  /** Made anew each time they show. */
  collections?: CollectionsCtrl
  tools?: ToolsCtrl

  constructor(state: ScreenState) {
    super(state)
    this.onBackButton(BACK_PRIORITY.tools, () => this.goBack())
    this.watch(
      () => this.activeTab.id,
      () => this.showTab(),
    )
    this.showTab()
  }

  /** Links change it too: it follows the screen's address. */
  get activeTab() {
    return getTabById(this.state.params.activeTabId)
  }

  override entered() {
    // Nothing leads back from the tools: they are where the tab begins.
    if (this.tools) this.router.clearHistory('toolContent')
  }

  onTabClicked(tab: (typeof exploreTabs)[number]) {
    if (tab.id === this.activeTab.id) return
    this.navigation.navigateWithoutReload(tab.state, { activeTabId: tab.id })
    this.router.stage.scrollToTop()
  }

  private showTab() {
    this.endTab()
    const showsTools = this.activeTab.state === 'app.tools'
    this.collections = showsTools ? undefined : this.part(CollectionsCtrl)
    this.tools = showsTools ? this.part(ToolsCtrl) : undefined
  }

  private endTab() {
    this.collections?.end()
    this.tools?.end()
  }

  private goBack() {
    const isHere = exploreTabs.some(({ state }) => this.router.isIn(state))
    if (isHere) void this.router.open('/app/home')
    else this.shell.goBack()
  }
}
