import { AccountService } from '../../clientservices/account/accountService.ts'
import type { AssessmentRequest } from '../../clientservices/assessments/assessments.ts'
import { AssessmentFlow } from '../../clientservices/assessments/assessmentFlow.ts'
import { AssessmentsService } from '../../clientservices/assessments/assessmentsService.ts'
import {
  buildFilterMenu,
  endOfWeek,
  groupAssessmentsByType,
  shownScore,
  type AssessmentGroup,
} from '../../clientservices/assessments/history.ts'
import { reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import { requireNetwork } from '../../clientservices/core/requireNetwork.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { FeedService } from '../../clientservices/home/feedService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { formatDate } from '../../helpers/dates.ts'
import { atTime } from '../../helpers/filters.ts'
import { t } from '../../texts.ts'
import { AssessmentFeedItemCtrl } from './assessmentFeedItemCtrl.ts'

/** All questionnaires that the member has answered: one kind at a time, as a chart and as a list. */
export class AssessmentHistoryCtrl extends Controller {
  private readonly account = service(AccountService)
  private readonly assessments = service(AssessmentsService)
  private readonly feed = service(FeedService)
  readonly checkin = this.part(AssessmentFeedItemCtrl)

  filterMenu: string[] = []
  private allAssessments = new Map<string, AssessmentGroup>()
  activeAssessment?: string
  isLoading = false
  /** The history has come at least once. */
  isLoaded = false

  /** Each time the tab is opened. */
  showAssessments() {
    return this.loadAssessmentHistory()
  }

  async loadAssessmentHistory() {
    if (!requireNetwork('HOME_OFFLINE_PROGRESS_ALERT')) return
    this.isLoading = true
    try {
      const { createdAt = 0 } = this.account.getAccountUser().user ?? {}
      this.filterByAssessment(await this.assessments.getAssessmentHistory(createdAt, +endOfWeek()))
      this.isLoaded = true
    } catch (error) {
      reportUnlessHttp(error, 'The answered questionnaires cannot be shown')
    } finally {
      this.isLoading = false
    }
  }

  private filterByAssessment(history: AssessmentRequest[]) {
    this.filterMenu = buildFilterMenu(history)
    this.allAssessments = groupAssessmentsByType(history)
    this.activeAssessment = this.filterMenu[0]
  }

  /** The weekly check-in waits. */
  get showCheckin() {
    const { assessmentRequestId: id } = this.feed.getItemOfType('checkin') ?? {}
    return id !== undefined && !this.assessments.isAssessmentRequestComplete(id)
  }

  get shouldShowEmptyAssState() {
    return this.isLoaded && this.filterMenu.length === 0 && !this.showCheckin
  }

  get activeAssessments() {
    return this.allAssessments.get(this.activeAssessment ?? '')
  }

  shouldShowTapToChange() {
    return this.filterMenu.length > 1
  }

  /** On to the next kind. */
  updateActiveAssessments() {
    const next = this.filterMenu.indexOf(this.activeAssessment ?? '') + 1
    this.activeAssessment = this.filterMenu[next % this.filterMenu.length]
  }

  getScore(request: AssessmentRequest) {
    return shownScore(request, this.activeAssessment ?? '')?.score
  }

  getTitle({ requestNote }: AssessmentRequest) {
    return requestNote || t('ASSESSMENT_REQUEST')
  }

  /** Such as: March 5, 2024 at 3:05 PM. */
  getCompletion({ userAssessment }: AssessmentRequest) {
    const finishedAt = userAssessment?.finishedAt ?? 0
    return t('COMPLETED_AT', { ...atTime(formatDate(finishedAt, 'LT')), date: formatDate(finishedAt, 'LL') })
  }

  async viewAssessmentResults(request: AssessmentRequest) {
    if (!requireNetwork('HOME_OFFLINE_PROGRESS_ALERT')) return
    try {
      await service(AssessmentFlow).openResultsModal(request)
    } catch (error) {
      // Without a reason, which tells nothing: they are open already.
      tellFailure(error)
    }
  }
}
