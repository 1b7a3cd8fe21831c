import type { PathDayActivity } from '../../clientservices/paths/path.ts'
import { PathCompletion } from '../../clientservices/paths/pathCompletion.ts'
import { BackOverrideService } from '../../clientservices/shell/backOverrideService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { LessonPlayer } from './lessonPlayer.ts'

/**
 * The sounds of a day, each with a player of its own. Whoever has begun one is asked before they leave the day or
 * begin something else, until it is over.
 */
export class DayAudio extends Controller {
  private readonly navigation = service(NavigationService)
  private readonly override = service(BackOverrideService)
  private readonly paths = service(PathCompletion)
  /** By the ids of the activities. */
  media: Record<number, LessonPlayer> = {}
  private readonly onLeave: () => void
  private backButtonCancel?: () => void

  /** The function runs when the member leaves though a sound is under way. */
  constructor(onLeave: () => void) {
    super()
    this.onLeave = onLeave
    this.onEnd(() => this.clearPreventBack())
  }

  get isUnderWay() {
    return this.backButtonCancel !== undefined
  }

  playAudio(activity: PathDayActivity, title: string) {
    const player = (this.media[activity.id] ??= this.open(activity, title))
    player.toggle()
    if (player.status) this.preventBack()
  }

  pauseAll() {
    for (const player of Object.values(this.media)) player.pause()
  }

  /** The member wants to do something else, and may leave without a question. */
  stopLesson() {
    this.pauseAll()
    this.clearPreventBack()
  }

  private open(activity: PathDayActivity, title: string) {
    return this.part(LessonPlayer, {
      url: activity.url ?? '',
      title,
      onOver: () => this.finishAudio(activity),
      onEmpty: () => void this.navigation.navigate('app.paths'),
      onFailed: () => this.clearPreventBack(),
    })
  }

  private finishAudio(activity: PathDayActivity) {
    this.paths.finishActivity(activity)
    this.clearPreventBack()
  }

  private preventBack() {
    this.backButtonCancel ??= this.whileShown(() =>
      this.override.addBackButtonOverride({
        message: t('PATH_LESSON_STOP_PROMPT'),
        leaveKey: 'PATH_LESSON_STOP',
        stayKey: 'PATH_LESSON_KEEP_LISTENING',
        confirmed: this.onLeave,
      }),
    )
  }

  clearPreventBack() {
    this.backButtonCancel?.()
    this.backButtonCancel = undefined
  }
}
