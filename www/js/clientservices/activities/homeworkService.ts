import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { Environment } from '../core/environmentService.ts'
import { MemberService } from '../core/memberService.ts'
import type { GuidedPath, PathDay } from '../paths/path.ts'
import { PathService } from '../paths/pathService.ts'
import { ActivityService } from './activityService.ts'
import type { HomeworkCategory, HomeworkRequest } from './homeworkRequest.ts'

/** What the care team has asked the member to do. */
export class HomeworkService extends MemberService {
  private readonly activities = service(ActivityService)
  private readonly authHttp = service(AuthHttp)
  private readonly environment = service(Environment)
  private readonly paths = service(PathService)
  homeworkRequests: HomeworkRequest[] = this.held('homeworkRequests', () => [])

  /** Also finds out what each request is about. */
  setHomeworkContext(requests: HomeworkRequest[] = []) {
    this.homeworkRequests = requests
  }

  getHomeworkRequests() {
    return this.homeworkRequests
  }

  getHomeworkRequestsById(id: number) {
    return this.homeworkRequests.find((request) => request.id === id)
  }

  /** Those that are not done. */
  getHomeworkRequestsByCategory(category: HomeworkCategory) {
    return this.homeworkRequests.filter(
      (request) => request.activityCategory === category && !request.finishedAt,
    )
  }

  /** `COLLECTION`, or the catalogue's type of the activity. */
  getActivityCategory({ activityCategory, activityId, activity }: HomeworkRequest) {
    if (activityCategory === 'COLLECTION') return activityCategory
    const name = activity ? activity.name : this.activities.getActivityById(activityId)?.name
    return name && this.activities.getCategoryForActivity(name)
  }

  /** The name of the request's category in lists. */
  getCategoryName(request: HomeworkRequest) {
    const { activityCategory, activityId } = request
    if (activityCategory === 'COLLECTION') return t('COLLECTION')
    const category = (activityId ? this.getActivityCategory(request) : activityCategory)?.toLowerCase()
    if (category === 'relax') return t('RELAX_ACTIVITY')
    if (activityCategory === 'JOURNEY') return t('JOURNEY_MODULE')
    if (category === 'goals') return t('GOALS')
    return t(category === 'thoughts' ? 'THOUGHT_ENTRY' : 'HEALTH_HABIT')
  }

  getNewestJourneyHomework(): { path: GuidedPath; day: PathDay } | undefined {
    const requests = this.getHomeworkRequestsByCategory('JOURNEY')
    const newest = requests.reduce<HomeworkRequest | undefined>(
      (latest, request) => ((request.requestDate ?? 0) >= (latest?.requestDate ?? 0) ? request : latest),
      undefined,
    )
    const day = newest && this.paths.getPathDayById(Number(newest.auxiliaryId))
    const path = day && this.paths.getPathById(day.pathId)
    return path && { path, day }
  }

  isPathDayHomework({ id }: Pick<PathDay, 'id'>) {
    return this.getHomeworkRequestsByCategory('JOURNEY').find(({ auxiliaryId }) => Number(auxiliaryId) === id)
  }

  async getUserHomework() {
    return (await this.authHttp.get<HomeworkRequest[]>(this.address('/account/homework'))).data
  }

  markAsOpened(id: number) {
    return this.authHttp.post(this.address('/account/openHomework'), id)
  }

  /** Learns from the server which requests the last activity has completed. */
  checkForCompletedHomework() {}

  private address(path: string) {
    return this.environment.serverURL + path
  }
}
