import type { GuidedPath, PathDayActivity } from '../../clientservices/paths/path.ts'
import { PathService } from '../../clientservices/paths/pathService.ts'
import { journeyTimeline, type TimelineItem } from '../../clientservices/progress/journeyTimeline.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { formatDate } from '../../helpers/dates.ts'
import { sceneFor } from '../../helpers/scenes.ts'
import { plainStore } from '../../platform/plainStore.ts'

interface ShownJourney {
  path: GuidedPath
  completed: number
  total: number
  activities: TimelineItem[]
}

/** Progress in this one is not shown. */
const LEFT_OUT = 1
const KEY = 'active_journey_index'

/** The journeys that the member has begun, one at a time. */
export class JourneysCtrl extends Controller {
  private readonly navigation = service(NavigationService)
  private readonly paths = service(PathService)
  journeys: ShownJourney[] = []
  activeJourneyIndex = 0

  get journey() {
    return this.journeys[this.activeJourneyIndex]
  }

  initJourney() {
    const begun = this.paths
      .getPathProgress()
      .map(({ pathId }) => pathId)
      .filter((id) => id !== LEFT_OUT)
    const known = [...new Set(begun)].flatMap((id) => this.show(id))
    // Finished ones are no longer known after the next sign-in.
    this.journeys = known.length > 0 ? known : this.showFirst()
    const index = Number(plainStore.get(KEY) ?? 0)
    this.activeJourneyIndex = this.journeys[index] ? index : 0
  }

  private show(id: number): ShownJourney[] {
    const path = this.paths.getPathById(id)
    if (!path) return []
    const progress = this.paths.getPathProgressByPathId(id)
    const activities = journeyTimeline(path, progress, this.paths.getNextActivityByPath(id))
    return [
      { path, completed: progress.length, total: this.paths.getPathActivities(path).length, activities },
    ]
  }

  /** What there is to begin with. */
  private showFirst(): ShownJourney[] {
    const path = this.paths.getPathContext().paths.find(({ id }) => this.paths.getNextActivityByPath(id))
    const next = path && this.paths.getNextActivityByPath(path.id)
    if (!next) return []
    const total = this.paths.getPathActivities(path).length
    return [{ path, completed: 0, total, activities: journeyTimeline(path, [], next) }]
  }

  swapJourney() {
    if (this.journeys.length < 2) return
    this.activeJourneyIndex = (this.activeJourneyIndex + 1) % this.journeys.length
    plainStore.set(KEY, String(this.activeJourneyIndex))
  }

  getImage({ activity }: TimelineItem) {
    return this.paths.getPathDayImage(activity.pathDayId) ?? sceneFor('calming')
  }

  getCompletionDate({ completedAt }: TimelineItem) {
    return completedAt === undefined ? '' : formatDate(completedAt, 'MD')
  }

  goToPathDay({ pathId, pathDayId: dayId }: PathDayActivity) {
    const place = { pathId, dayId, backState: 'app.progress-moodTab' } as const
    // Refused offline: the app has told why.
    this.navigation.navigate('app.path-day', place).catch(() => {})
  }
}
