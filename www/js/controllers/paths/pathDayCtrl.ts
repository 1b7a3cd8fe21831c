import type { StateParams } from '../../app.routes.ts'
import { CollectionItemService } from '../../clientservices/activities/collectionItemService.ts'
import type { Appointment } from '../../clientservices/careTeam/careTeam.ts'
import { Environment } from '../../clientservices/core/environmentService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import { requireNetwork } from '../../clientservices/core/requireNetwork.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { GoalsService } from '../../clientservices/goals/goalsService.ts'
import { VideoService } from '../../clientservices/media/videoService.ts'
import { audioActivityModal, pathInfoCardModal } from '../../clientservices/paths/modals.ts'
import type { ActiveHomework, PathActivityType, PathDayActivity } from '../../clientservices/paths/path.ts'
import { PathCompletion } from '../../clientservices/paths/pathCompletion.ts'
import { canGoToActivity } from '../../clientservices/paths/pathRules.ts'
import { PathService } from '../../clientservices/paths/pathService.ts'
import { GroupSessionService } from '../../clientservices/sessions/groupSessionService.ts'
import { BackOverrideService } from '../../clientservices/shell/backOverrideService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { BACK_PRIORITY } from '../../foundation/backButton.ts'
import { reportCaught } from '../../foundation/errors.ts'
import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { ChangeRefused } from '../../router/change.ts'
import { keyOrText, t } from '../../texts.ts'
import { DayAudio } from './dayAudio.ts'
import { DayTexts } from './dayTexts.ts'
import { performInTool, showCardsBefore } from './performInTool.ts'

type Video = Parameters<VideoService['playVideo']>[0]

type Params = StateParams['app.path-day']

/** A day of a journey: its activities, one after the other. */
export class PathDayCtrl extends ScreenCtrl<Params> {
  private readonly environment = service(Environment)
  private readonly general = service(GeneralService)
  private readonly navigation = service(NavigationService)
  private readonly completion = service(PathCompletion)
  private readonly paths = service(PathService)
  private readonly pathId = Number(this.state.params.pathId)
  private readonly dayId = Number(this.state.params.dayId)
  readonly audio = this.part(DayAudio, () => (this.completion.activeHomeworkRequest = null))
  readonly texts = new DayTexts(this.audio)
  suggestedGroupSession?: Appointment
  videoClicked = false
  private currentActivityId?: number
  private isHomeworkTold = false

  constructor(state: ScreenState<Params>) {
    super(state)
    this.onBackButton(BACK_PRIORITY.tools, () => this.goBack())
    this.on('event:reloadPathData', () => this.reloadPathData())
  }

  override beforeEnter() {
    const homeworkId = this.state.params.homeworkId as string | undefined
    this.completion.activeHomeworkRequest = { homeworkId, pathId: this.pathId, pathDayId: this.dayId }
    this.reloadPathData()
  }

  override entered() {
    if (!this.environment.isOnline()) void this.navigation.navigate('app.paths')
  }

  override beforeLeave() {
    this.audio.end()
  }

  get path() {
    return this.paths.getPathById(this.pathId)
  }

  get pathDay() {
    return this.path?.pathDays.find(({ id }) => id === this.dayId)
  }

  get pathDayBackgroundUrl() {
    return this.pathDay && this.paths.getPathDayImage(this.dayId)
  }

  /** What the member is to do now. */
  get nextActivity() {
    return this.pathDay?.pathDayActivities.find(({ complete }) => !complete)
  }

  canGoToActivity(activity: PathDayActivity) {
    return !!this.pathDay && canGoToActivity(this.pathDay, activity)
  }

  getIcon(activity: PathDayActivity) {
    return this.paths.getActionDetails(activity).icon
  }

  /** Without cards, in its row. */
  isPlayedHere({ type, infoCards }: PathDayActivity) {
    return ['LESSON', 'AUDIO'].includes(type) && !infoCards?.length
  }

  async performActivity(activity: PathDayActivity) {
    if (!this.canGoToActivity(activity))
      return this.general.showToast(t('PATH_ACTIVITY_NOT_UNLOCKED'), true, 'bottom')
    if (activity.id !== this.currentActivityId && this.audio.isUnderWay) {
      const message = t('PATH_LESSON_STOP_PROMPT')
      if (
        !(await service(OverlayService).showConfirm(
          message,
          'PATH_LESSON_STOP',
          'PATH_LESSON_KEEP_LISTENING',
        ))
      )
        return
      this.audio.stopLesson()
    }
    this.currentActivityId = activity.id
    // An item of a collection may still wait for its tool: what is done now would count for it.
    service(CollectionItemService).consumeExternalCollectionActivity()
    try {
      await this.perform[activity.type](activity)
    } catch (error) {
      // The member has turned back, or the app has told why the way is closed.
      if (!error || error instanceof ChangeRefused) return
      reportCaught(error, 'An activity of a journey cannot be done')
      tellFailure(error, t('GENERIC_ERROR'), (text) => this.general.showToast(text, true, 'bottom'))
    }
  }

  goBack() {
    const { completion, pathId } = this
    const backState = this.state.params.backState
    if (completion.activeHomeworkRequest?.homeworkId && !backState) {
      completion.activeHomeworkRequest = null
      broadcast('event:userContextRefreshRequest')
      return void this.navigation.navigate('app.careteam')
    }
    if (service(BackOverrideService).runBackButtonOverride()) return
    completion.activeHomeworkRequest = null
    if (!backState) return this.navigation.goBackOr('app.path', { pathId })
    const params = this.state.params.backStateParams
    void service(RouterService).returnTo(backState, backState === 'app.path' ? { pathId, ...params } : {})
  }

  async openGroupSessionModal() {
    try {
      await service(GroupSessionService).signupModal.open(this.suggestedGroupSession!)
    } catch {
      // The member does not want to.
      return
    }
    broadcast('request:refreshFeedContext')
  }

  private readonly perform: Record<PathActivityType, (activity: PathDayActivity) => unknown> = {
    LESSON: (activity) => this.launchAudio(activity),
    AUDIO: (activity) => this.launchAudio(activity),
    INFOCARD: (activity) => this.launchInfoCard(activity),
    VIDEO: (activity) => this.launchVideo(activity),
    MOOD: () => this.navigation.navigate('app.paths-Mood'),
    HEALTH: () => this.navigation.navigate('app.paths-habits'),
    GOAL_SETTING: () => service(GoalsService).goToGoals({ backState: 'JOURNEY' }),
    SET_MOTIVATION: () => service(GoalsService).goToGoals({ backState: 'JOURNEY' }),
    ACTIVITY: (activity) => performInTool(activity, this.state.params),
  }

  private async launchAudio(activity: PathDayActivity) {
    if (this.isPlayedHere(activity)) return this.audio.playAudio(activity, keyOrText(this.pathDay?.name))
    const { completed } = await audioActivityModal.open(activity)
    if (completed) this.completion.checkLastPathDayActivity(activity)
  }

  private launchInfoCard(activity: PathDayActivity) {
    const isPlain = activity.infoCards?.every(({ layout }) => layout === 'DEFAULT') ?? true
    if (isPlain) return pathInfoCardModal.open(activity)
    return this.navigation.navigate('app.infocard', { activityId: activity.id })
  }

  private async launchVideo(activity: PathDayActivity) {
    await showCardsBefore(activity)
    this.audio.pauseAll()
    if (this.videoClicked || !requireNetwork('VIEW_VIDEO_OFFLINE_ERROR')) return
    this.videoClicked = true
    try {
      const video = JSON.parse(activity.originalUrl ?? '') as Video
      const { percentage } = await service(VideoService).playVideo(video)
      if (percentage >= 1) void this.completeVideo(activity)
    } finally {
      this.videoClicked = false
    }
  }

  /** Nothing celebrates a day that ends with a video. */
  private async completeVideo({ id }: PathDayActivity) {
    const homework = this.completion.activeHomeworkRequest
    if (await this.completion.completePathActivity(this.pathId, this.dayId, id)) this.tellHomework(homework)
  }

  /** Also after the journeys have come anew. */
  private reloadPathData() {
    void this.findGroupSession()
    this.tellHomework(this.completion.activeHomeworkRequest)
  }

  private tellHomework(homework: ActiveHomework | null) {
    if (!homework?.homeworkId || this.isHomeworkTold || !this.pathDay || this.nextActivity) return
    // Its answer brings the journeys anew.
    this.isHomeworkTold = true
    broadcast('request:completePathDayHomework', homework)
  }

  private async findGroupSession() {
    try {
      const offers = await service(GroupSessionService).getAvailableGroupSessions(this.dayId)
      this.suggestedGroupSession = offers.find(({ pathDayId }) => pathDayId === this.dayId)
    } catch (error) {
      reportUnlessHttp(error, 'The group sessions of a day cannot be found')
    }
  }
}
