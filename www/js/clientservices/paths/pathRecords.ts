import { MemberService } from '../core/memberService.ts'
import type { ActiveHomework, GuidedPath, PathContext } from './path.ts'

/** The journeys, and how far the member has come. */
export abstract class PathRecords extends MemberService {
  pathContext: PathContext = this.stored('pathContext', () => ({ paths: [] }))
  activeHomeworkRequest: ActiveHomework | null = this.held('activeHomeworkRequest', () => null)

  /** Also works out what is complete. */
  setPathContext(context?: PathContext) {
    this.pathContext = context ?? { paths: [] }
    this.store('pathContext')
  }

  getPathContext() {
    return this.pathContext
  }

  getPathById(id: number) {
    return this.pathContext.paths.find((path) => path.id === id)
  }

  getPathDayById(id: number) {
    return this.days.find((day) => day.id === id)
  }

  getPathDaysByIds(ids: number[]) {
    return this.days.filter(({ id }) => ids.includes(id))
  }

  getPathDayActivityById(id: number) {
    return this.days.flatMap((day) => day.pathDayActivities).find((activity) => activity.id === id)
  }

  getPathActivities(path: GuidedPath) {
    return path.pathDays.flatMap((day) => day.pathDayActivities)
  }

  getAllPathActivities(pathId: number) {
    const path = this.getPathById(pathId)
    return path ? this.getPathActivities(path) : []
  }

  getIncompletePaths() {
    return this.pathContext.paths.filter(({ complete }) => !complete)
  }

  getPathProgress() {
    return this.pathContext.pathProgress ?? []
  }

  getPathProgressByPathId(id: number) {
    return this.getPathProgress().filter(({ pathId }) => pathId === id)
  }

  hasProgress() {
    return this.getPathProgress().length > 0
  }

  isNotStartedPath(id: number) {
    return this.getPathProgressByPathId(id).length === 0
  }

  /** The first that is open in the journey's first open day. */
  getNextActivityByPath(pathId: number) {
    const day = this.getPathById(pathId)?.pathDays.find(({ complete }) => !complete)
    return day?.pathDayActivities.find(({ complete }) => !complete)
  }

  isOnLastPathActivity(path: GuidedPath, activityId: number) {
    return this.hasProgress() && this.getPathActivities(path).at(-1)?.id === activityId
  }

  getPathImage(id: number) {
    return this.getPathById(id)?.backgroundImageUrl
  }

  getPathDayImage(id: number) {
    const day = this.getPathDayById(id)
    return day && (day.backgroundImageUrl ?? this.getPathImage(day.pathId))
  }

  private get days() {
    return this.pathContext.paths.flatMap(({ pathDays }) => pathDays)
  }
}
