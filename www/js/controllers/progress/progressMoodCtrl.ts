import { isTabRoot } from '../../app.routes.ts'
import { AccountService } from '../../clientservices/account/accountService.ts'
import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { FeatureService } from '../../clientservices/core/featureService.ts'
import { ReportService } from '../../clientservices/progress/reportService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { ShellService } from '../../clientservices/shell/shellService.ts'
import { BACK_PRIORITY } from '../../foundation/backButton.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { AssessmentHistoryCtrl } from '../assessments/assessmentHistoryCtrl.ts'
import { HistoryCtrl } from './historyCtrl.ts'
import { JourneysCtrl } from './journeysCtrl.ts'
import { availableView, meTabs, viewOfName, viewOfParam, type MeView } from './meTabs.ts'
import { MoodChartCtrl } from './moodChartCtrl.ts'
import { SelectedDayCtrl } from './selectedDayCtrl.ts'
import { SkillsCtrl } from './skillsCtrl.ts'

const LAST_VIEW = 'last_me_state'
const TOOLTIP_VIEWED = 'viewed_progress_tooltop'

/** The Me tab: how it goes, in four tabs. */
export class ProgressMoodCtrl extends ScreenCtrl {
  private readonly account = service(AccountService)
  private readonly reports = service(ReportService)
  private readonly preferences = service(PreferencesService)
  private readonly features = service(FeatureService)
  private readonly navigation = service(NavigationService)
  private readonly router = service(RouterService)
  private readonly shell = service(ShellService)

  readonly history = this.part(HistoryCtrl)
  readonly chart = this.part(MoodChartCtrl, this.history)
  readonly day = this.part(SelectedDayCtrl, this.history, this.chart)
  readonly skills = this.part(SkillsCtrl)
  readonly journeys = this.part(JourneysCtrl)
  readonly assessments = this.part(AssessmentHistoryCtrl)

  activeView: MeView = 'MOOD'
  /** To the screen that led here, such as a tool. Whoever tapped the tab has the other tabs. */
  readonly canGoBack = !!this.router.previous && !isTabRoot(this.router.previous.name)
  private askedView: MeView = 'MOOD'
  private fetchedInitialActivityHistory = false

  constructor(state: ScreenState) {
    super(state)
    this.on('event:online', () => this.isActiveView('MOOD') && void this.loadHistory())
    this.onBackButton(BACK_PRIORITY.tools, () => void this.router.open('/app/home'))
  }

  override beforeEnter() {
    this.selectView(viewOfParam(this.state.params.tab) ?? viewOfName(plainStore.get(LAST_VIEW)) ?? 'MOOD')
    this.journeys.initJourney()
    // Links can change the tab of the open screen. Without one, as after a tap on Me, it stays.
    this.watch(
      () => this.state.params.tab,
      (tab) => {
        const view = viewOfParam(tab)
        if (!view) this.showInAddress()
        else if (view !== this.askedView) this.selectView(view)
      },
    )
  }

  readonly tabs = this.derived(() => meTabs.filter(({ view }) => this.viewEnabled(view)))

  get activeTab() {
    return meTabs.find(({ view }) => view === this.activeView)!
  }

  viewEnabled(view: MeView) {
    return this.features.isAnyFeatureEnabled(meTabs.find((tab) => tab.view === view)!.flag)
  }

  isActiveView(view: MeView) {
    return this.activeView === view
  }

  selectView(view: MeView) {
    this.askedView = view
    this.activeView = availableView(view, (other) => this.viewEnabled(other))
    this.showInAddress()
    if (this.activeView === 'MOOD') void this.loadHistory()
    if (this.activeView === 'JOURNEY') this.journeys.initJourney()
    if (this.activeView === 'ASSESSMENTS') void this.assessments.showAssessments()
    plainStore.set(LAST_VIEW, this.activeView)
  }

  private showInAddress() {
    this.navigation.navigateWithoutReload('app.progress-moodTab', { tab: this.askedView.toLowerCase() })
  }

  /** Once, or again after it has failed. */
  async loadHistory() {
    if (this.fetchedInitialActivityHistory) return
    this.fetchedInitialActivityHistory = true
    this.fetchedInitialActivityHistory = await this.history.loadActivityHistory()
  }

  getName() {
    return this.account.getAccountUser().user?.name ?? ''
  }

  exportHistory() {
    void this.reports.exportProgressHistory()
  }

  goBack() {
    this.shell.goBack()
  }

  goToAccount() {
    this.shell.goToAccount()
  }

  showProgressTooltip() {
    return this.preferences.getUserPreference(TOOLTIP_VIEWED) !== 'true'
  }

  hideProgressTooltip() {
    void this.preferences.setUserPreference(TOOLTIP_VIEWED, true)
  }
}
