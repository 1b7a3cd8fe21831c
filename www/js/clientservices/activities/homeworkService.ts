/*
 * Holds the member's homework list, gives each request dates and a description, and reports
 * finished work to the server. A new list comes in through contextParts, has its collections and
 * journeys named, is annotated from the catalogue and only then replaces the held one. Lookups by
 * category rely on completedAt, which annotateRequests derives from finishedAt, so a list must
 * pass through it before it is held. Later changes, such as completions learned from the server,
 * are written into the held request objects themselves.
 */
import { on } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { keyOrText, t } from '../../texts.ts'
import { CollectionsService } from '../collections/collectionsService.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { reportUnlessHttp } from '../core/httpReply.ts'
import { LostReplies } from '../core/lostReplies.ts'
import { MemberService, type ContextParts } from '../core/memberService.ts'
import { Turns } from '../core/turns.ts'
import type { GuidedPath, PathDay } from '../paths/path.ts'
import { PathService } from '../paths/pathService.ts'
import { ActivityCatalogue } from './activityCatalogue.ts'
import type { HomeworkActivity, HomeworkCategory, HomeworkRequest } from './homeworkRequest.ts'

/** What the care team has asked the member to do. */
export class HomeworkService extends MemberService {
  private readonly catalogue = service(ActivityCatalogue)
  private readonly authHttp = service(AuthHttp)
  private readonly collections = service(CollectionsService)
  private readonly paths = service(PathService)
  homeworkRequests: HomeworkRequest[] = this.held('homeworkRequests', () => [])
  protected override readonly contextParts: ContextParts = {
    connectionContext: {
      form: {},
      take: (connections) => this.setHomeworkContext(connections?.homeworkRequests),
    },
  }
  /** How many lists have come. */
  private lists = 0
  /**
   * Shared by all completions of journey days, so that two calls for the same day meet in the same
   * place.
   */
  private readonly completions = new Turns()

  constructor() {
    // The handler annotates the held objects in place and ignores the returned list, which is the
    // same array.
    super()
    // The exercises may arrive after the homework that names them.
    on('event:setMeditationActivities', () => this.annotateRequests(this.homeworkRequests))
  }

  /** Also finds out what each request is about; until then, the earlier list stays. */
  async setHomeworkContext(list: HomeworkRequest[] = []) {
    // Empty entries are dropped first, since the steps below take each request apart and would
    // throw on null.
    const requests = list.filter(Boolean)
    // The number of this list. If list 1 still waits for its names when list 2 arrives, the
    // counter stands at 2 and list 1 gives up below.
    const place = ++this.lists
    // Only open collection requests with an id are worth a search; the empty array makes flatMap
    // leave the others out.
    const ids = requests.flatMap(({ activityCategory, activityId, finishedAt }) =>
      activityCategory === 'COLLECTION' && !finishedAt && activityId ? activityId : [],
    )
    // Without ids nothing is awaited, so the new list is already in place when the call returns
    // its promise.
    if (ids.length > 0) await this.nameCollections(requests, ids)
    // A newer list has come meanwhile, or the member has signed out.
    if (place !== this.lists) return
    // Journeys are named before annotateRequests runs, which sets the activity again from the
    // catalogue for a request outside COLLECTION that has an activityId.
    this.nameJourneys(requests)
    this.homeworkRequests = this.annotateRequests(requests)
  }

  override logout() {
    super.logout()
    // Moves the counter on so that a list still waiting for its collection names is not put in
    // place after signing out.
    this.lists++
  }

  getHomeworkRequests() {
    return this.homeworkRequests
  }

  getHomeworkRequestsById(id: number) {
    return this.homeworkRequests.find((request) => request.id === id)
  }

  /** Those that are not done. */
  getHomeworkRequestsByCategory(category: HomeworkCategory) {
    // Tests completedAt rather than finishedAt, so it counts on the requests having been
    // annotated.
    return this.homeworkRequests.filter(
      (request) => request.activityCategory === category && !request.completedAt,
    )
  }

  getActivityById(activityId?: number) {
    return this.catalogue.getActivityById(activityId)
  }

  /** `COLLECTION`, or the catalogue's type of the activity. */
  getActivityCategory({ activityCategory, activityId, activity }: HomeworkRequest) {
    if (activityCategory === 'COLLECTION') return activityCategory
    // An activity that is present decides alone, even without a name. A described journey has only
    // a display key and ids, so its category is undefined.
    const name = activity ? activity.name : this.getActivityById(activityId)?.name
    return name && this.catalogue.getCategoryForActivity(name)
  }

  /** The name of the request's category in lists. */
  getCategoryName(request: HomeworkRequest) {
    const { activityCategory, activityId } = request
    // With an activityId the catalogue's type counts more than the category asked for; without
    // one, the requested category is used.
    const category = (activityId ? this.getActivityCategory(request) : activityCategory)?.toLowerCase()
    // Stands before the JOURNEY test, so a request of that category whose activity is of type
    // relax is still shown as a relax activity.
    if (activityId && category === 'relax') return t('RELAX_ACTIVITY')
    if (activityCategory === 'COLLECTION') return t('COLLECTION')
    if (activityCategory === 'JOURNEY') return t('JOURNEY_MODULE')
    if (category === 'goals') return t('GOALS')
    if (category === 'relax') return t('RELAX_ACTIVITY')
    // Also the answer when no category was found, so an unknown activity is listed as
    // HEALTH_HABIT.
    return t(category === 'thoughts' ? 'THOUGHT_ENTRY' : 'HEALTH_HABIT')
  }

  getNewestJourneyHomework(): { path: GuidedPath; day: PathDay } | undefined {
    const requests = this.getHomeworkRequestsByCategory('JOURNEY')
    // A missing date counts as 0, and >= lets the later of two equal dates win: with 0, 5 and 5
    // the third request is taken. It also lets a request without a date win over none at all.
    const newest = requests.reduce<HomeworkRequest | undefined>(
      (latest, request) =>
        Number(request.requestDate ?? 0) >= Number(latest?.requestDate ?? 0) ? request : latest,
      undefined,
    )
    return newest && this.findJourney(newest)
  }

  isPathDayHomework({ id }: Pick<PathDay, 'id'>) {
    // Returns the open request itself, or undefined. The auxiliaryId may be text, so '12' is
    // turned into 12 before the strict comparison.
    return this.getHomeworkRequestsByCategory('JOURNEY').find(({ auxiliaryId }) => Number(auxiliaryId) === id)
  }

  getUserHomework() {
    return this.authHttp.getList<HomeworkRequest>('/account/homework')
  }

  markAsOpened(id: number) {
    return this.authHttp.post('/account/openHomework', id, { sets: `opened homework ${id}` })
  }

  /** Learns from the server which requests the last activity has completed. */
  async checkForCompletedHomework() {
    if (this.homeworkRequests.length === 0) return
    try {
      for (const { id, finishedAt } of await this.getUserHomework()) {
        // Looked up after the reply has come, so a list that arrived meanwhile gets the marks.
        // Requests that are not held are passed over, and the description of a held one is kept.
        const held = this.getHomeworkRequestsById(id)
        if (held && finishedAt) Object.assign(held, { finishedAt, completedAt: new Date(finishedAt) })
      }
    } catch (error) {
      reportUnlessHttp(error, 'Finished homework is not marked')
    }
  }

  completeCollectionHomework(homeworkId: number, name: string) {
    return this.complete('collection', homeworkId, name)
  }

  /** Tells the server that a journey's day is done, unless it knows: the day and its celebration both say so. */
  completeJourneyModuleHomework(homeworkId: number, name: string) {
    // Check and report sit in one turn. Apart, the day and its celebration could both read an
    // unset finishedAt and both report.
    return this.completions.write(async () => {
      if (!(await this.isFinished(homeworkId))) await this.complete('module', homeworkId, name)
    })
  }

  /** Adds the dates, and what the catalogue knows of the activities. */
  annotateRequests(requests: HomeworkRequest[]) {
    // Works on the objects themselves and may run again on the same list, since a Date can be made
    // from a Date. finishedAt stays as it came; completedAt is set anew each time and cleared when
    // there is none.
    for (const request of requests) {
      const { activityCategory, activityId, requestDate, reminderDate, finishedAt } = request
      if (requestDate) request.requestDate = new Date(requestDate)
      if (reminderDate) request.reminderDate = new Date(reminderDate)
      request.completedAt = finishedAt ? new Date(finishedAt) : undefined
      if (activityId && activityCategory !== 'COLLECTION') request.activity = this.getActivityById(activityId)
    }
    return requests
  }

  private async isFinished(id: number) {
    return !!(await this.authHttp.get<HomeworkRequest>(`/account/homework/${id}`)).data.finishedAt
  }

  /** Told twice, it may count as done twice. */
  private complete(kind: 'collection' | 'module', id: number, name: string) {
    return service(LostReplies).send<unknown>(
      `finish homework ${id}`,
      () => this.authHttp.put(`/account/complete-${kind}/${id}`, { name }),
      async () => (await this.isFinished(id)) || undefined,
    )
  }

  private async nameCollections(requests: HomeworkRequest[], ids: number[]) {
    try {
      const found = await this.collections.searchCollections(ids)
      for (const request of requests) {
        if (request.activityCategory !== 'COLLECTION') continue
        const name = found.find(({ id }) => id === request.activityId)?.name
        request.activity = { displayKey: name ?? 'COLLECTION_NOT_FOUND' }
      }
    } catch (error) {
      // They stay without a name until the next list.
      reportUnlessHttp(error, 'Homework cannot be named')
    }
  }

  private nameJourneys(requests: HomeworkRequest[]) {
    const journeys = requests.filter(({ activityCategory }) => activityCategory === 'JOURNEY')
    // With no journey, or none open, nothing is described. One open journey is enough to have the
    // finished ones described as well.
    if (journeys.every(({ finishedAt }) => finishedAt)) return
    for (const request of journeys) request.activity = this.describeJourney(request)
  }

  private describeJourney(request: HomeworkRequest): HomeworkActivity {
    const found = this.findJourney(request)
    if (!found) return { displayKey: 'JOURNEY_NOT_FOUND' }
    const { path, day } = found
    const displayKey = `${keyOrText(path.name)} - ${keyOrText(day.name)}`
    return { displayKey, pathId: path.id, pathDayId: day.id }
  }

  private findJourney({ auxiliaryId }: HomeworkRequest) {
    // A missing auxiliaryId becomes NaN here. Both the day and its path must be found; otherwise
    // the result is undefined and describeJourney shows JOURNEY_NOT_FOUND.
    const day = this.paths.getPathDayById(Number(auxiliaryId))
    const path = day && this.paths.getPathById(day.pathId)
    return path && { path, day }
  }
}
