/*
 * Drives the card that leads to the next activity of a journey. The activity it is given serves as
 * an anchor: the getters look up its present form by id, and find path, day, picture and words
 * from there. Whether the journey is still to be started is read once, on creation, and steers
 * words and picture until `open` clears it and navigates to the day.
 */
import { HomeworkService } from '../../clientservices/activities/homeworkService.ts'
import type { PathDayActivity } from '../../clientservices/paths/path.ts'
import { PathService } from '../../clientservices/paths/pathService.ts'
import { placeInPath } from '../../clientservices/paths/pathSuggestions.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { scenes } from '../../helpers/scenes.ts'
import { keyOrText } from '../../texts.ts'
import { feedFunctions } from './feedFunctions.ts'

/** Invites to the next step of a journey. */
export class PathFeedItemCtrl extends Controller {
  private readonly homework = service(HomeworkService)
  private readonly navigation = service(NavigationService)
  private readonly paths = service(PathService)
  private readonly given: PathDayActivity
  /** The member is to get to know the journey first. */
  showGetStarted: boolean
  /** Drawn once: the words stay while the card does. */
  private readonly random = this.paths.getRandomPathFeedItemContent()

  constructor(activity: PathDayActivity) {
    super()
    this.given = activity
    this.showGetStarted = this.paths.isNotStartedPath(activity.pathId)
  }

  /** As it is called now: the language may have changed. */
  get activity() {
    // When the lookup finds nothing, the activity from the constructor keeps the card drawable.
    return this.paths.getPathDayActivityById(this.given.id) ?? this.given
  }

  get path() {
    return this.paths.getPathById(this.activity.pathId)
  }

  get day() {
    return this.paths.getPathDayById(this.activity.pathDayId)
  }

  get header() {
    const { title, subTitle } = this.headerKeys
    return { title: keyOrText(title), subTitle: keyOrText(subTitle) }
  }

  get place() {
    return this.path && placeInPath(this.path, this.activity)
  }

  get activityIcon() {
    return this.paths.getActionDetails(this.activity).icon
  }

  get imageUrl() {
    // The general scene needs all three: a journey not started, no progress at all and no homework
    // for this day. Otherwise the day's own picture shows.
    const isIntro = this.showGetStarted && !this.paths.hasProgress() && !this.request
    return isIntro ? scenes.noon : this.paths.getPathDayImage(this.activity.pathDayId)
  }

  open() {
    feedFunctions.trackFeedItemClick('path')
    const homeworkId = this.request?.id
    this.showGetStarted = false
    const { pathId, pathDayId: dayId } = this.activity
    void this.navigation.navigate('app.path-day', { pathId, dayId, backState: 'app.home', homeworkId })
  }

  private get request() {
    return this.day && this.homework.isPathDayHomework(this.day)
  }

  private get headerKeys() {
    const named = (name: string, part = '') => ({
      title: `JOURNEY_TILE_${name}_TITLE`,
      subTitle: `JOURNEY_TILE_${name}_SUB_TITLE${part}`,
    })
    // The order matters: without progress a new journey would also pass the next check. It gets
    // INTRO with the ending _1 here, and _2 once `open` has cleared the flag. FIRST is thus for
    // members who have progress already.
    if (!this.paths.hasProgress()) return named('INTRO', this.showGetStarted ? '_1' : '_2')
    if (this.showGetStarted) return named('FIRST')
    const isLast = this.path && this.paths.isOnLastPathActivity(this.path, this.activity.id)
    return isLast ? named('LAST') : this.random
  }
}
