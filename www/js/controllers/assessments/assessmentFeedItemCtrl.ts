import { AssessmentsService } from '../../clientservices/assessments/assessmentsService.ts'
import type { FeedItem } from '../../clientservices/home/feed.ts'
import { FeedService } from '../../clientservices/home/feedService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { loadFiles } from '../../overlays/loadFiles.ts'

/** Stands behind the card that starts the weekly check-in: the given one, or that of the feed. */
export class AssessmentFeedItemCtrl extends Controller {
  private readonly assessments = service(AssessmentsService)
  private readonly feed = service(FeedService)
  private readonly navigation = service(NavigationService)
  private readonly given: FeedItem | undefined

  constructor(data?: FeedItem) {
    super()
    this.given = data
  }

  get item() {
    return this.given ?? this.feed.getItemOfType('checkin')
  }

  get title() {
    return this.item?.params?.title ?? ''
  }

  get subtitle() {
    return this.item?.params?.category ?? ''
  }

  async start() {
    const request = this.assessments.getAssessmentRequestById(this.item?.assessmentRequestId ?? 0)
    const state = this.navigation.getCurrentState()?.name
    if (!request) return
    const { AssessmentFlow } = await loadFiles(
      () => import('../../clientservices/assessments/assessmentFlow.ts'),
    )
    await service(AssessmentFlow).startAssessment(request.id, false, true, state ?? 'app.home')
  }
}
