/*
 * Turns the recommendations in the feed into tiles and sends a click on one to its place. One
 * table gives icon and label by type; the other decides both whether a tile can be opened and what
 * opening does. Beside this runs a short animation, which needs the tiles in sight and not to have
 * played since the last `reset`.
 */
import { CareTeamService } from '../../clientservices/careTeam/careTeamService.ts'
import type { FeedRecommendation } from '../../clientservices/home/feed.ts'
import { FeedService } from '../../clientservices/home/feedService.ts'
import { PathNavigation } from '../../clientservices/paths/pathNavigation.ts'
import { PathService } from '../../clientservices/paths/pathService.ts'
import { RelaxService } from '../../clientservices/relax/relaxService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { TherapyService } from '../../clientservices/therapy/therapyService.ts'
import type { IconName } from '../../components/icon/icons.ts'
import { toolLooks } from '../../components/toneIcon/toolLooks.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { t, type TextKey } from '../../texts.ts'
import { feedFunctions } from './feedFunctions.ts'

/**
 * In milliseconds.
 */
const PLAYS_FOR = 2500

/**
 * The Record type demands an entry for each type of recommendation, so a new one does not compile
 * until it has its look here.
 */
const LOOKS: Record<FeedRecommendation['type'], { label: TextKey; icon: IconName }> = {
  journey: { label: 'GUIDED_JOURNEY', icon: toolLooks.journeys.icon },
  meditation: { label: 'RELAX_ACTIVITY', icon: toolLooks.relax.icon },
  thoughts: { label: 'THOUGHTS_ACTIVITY', icon: toolLooks.thoughts.icon },
  goals: { label: 'GOALS', icon: toolLooks.goals.icon },
  health: { label: 'HEALTH', icon: toolLooks.habits.icon },
  hope: { label: 'HOPE', icon: toolLooks.hope.icon },
  coaching: { label: 'COACHING', icon: 'message' },
  therapy: { label: 'THERAPY', icon: 'me' },
}

/** What the server suggests after the member's assessment. */
export class RecommendationsCtrl extends Controller {
  private readonly careTeam = service(CareTeamService)
  private readonly feed = service(FeedService)
  private readonly navigation = service(NavigationService)
  private readonly ways = service(PathNavigation)
  private readonly paths = service(PathService)
  private readonly relax = service(RelaxService)
  private readonly therapy = service(TherapyService)
  /** Looks as if it thought about the member, once the member looks at it. */
  playAnimation = false
  private hasPlayed = false
  private isInSight = false

  /** The others are only advice: their tiles lead nowhere. */
  private readonly actions: Partial<Record<string, (recommendation: FeedRecommendation) => unknown>> = {
    journey: ({ id = 0 }) => this.openJourney(id),
    meditation: ({ id = 0, recommendationId }) => this.openExercise(id, recommendationId),
    // Goes to the care team only while a coach connection is pending; otherwise the click leads
    // nowhere, though the tile counts as one that can open.
    coaching: () => this.careTeam.getPendingCoachConnection() && this.navigation.navigate('app.careteam'),
    therapy: () => this.openTherapy(),
  }

  get tiles() {
    const given = this.feed.getItemOfType('recommendation')?.recommendations ?? []
    return given.map((recommendation) => {
      const { type, title = '', category = '' } = recommendation
      // The type may be one that the table does not know: its tile then has no icon and an empty
      // label. `hasOwn` keeps inherited names such as 'toString' from passing as entries.
      const look = Object.hasOwn(LOOKS, type) ? LOOKS[type] : undefined
      const isBegun = type === 'journey' && !this.paths.isNotStartedPath(recommendation.id ?? 0)
      return {
        recommendation,
        icon: look?.icon,
        label: look ? t(look.label) : '',
        title: isBegun ? t('CONTINUE_YOUR_JOURNEY') : title,
        subTitle: isBegun ? t('JOURNEY_RECOMMENDATION_DEFAULT_SUB_TITLE') : category,
        canOpen: Object.hasOwn(this.actions, type),
      }
    })
  }

  constructor() {
    super()
    // Lets the animation follow a `reset` while the tiles stay in sight, when no new call of `see`
    // need come.
    this.on('event:userContextInitialized', () => this.playOnce())
  }

  see(isInSight: boolean) {
    this.isInSight = isInSight
    this.playOnce()
  }

  /** The member has asked for a new feed: it is worth another thought. */
  reset() {
    // Plays nothing by itself: the next `see` or user context event does, if the tiles are in
    // sight.
    this.hasPlayed = false
  }

  open(recommendation: FeedRecommendation) {
    const { type } = recommendation
    // Counted for each type, also for those without an action.
    feedFunctions.trackFeedItemClick(`recommendation-${type}`)
    this.actions[type]?.(recommendation)
  }

  /** The way to a therapist. */
  openTherapy() {
    void this.therapy.upgradeModal.open()
  }

  private playOnce() {
    if (!this.isInSight || this.hasPlayed) return
    // Marked as played at the start, not the end, so that a second call within the 2500 ms starts
    // no second run.
    this.hasPlayed = this.playAnimation = true
    this.later(PLAYS_FOR, () => (this.playAnimation = false))
  }

  private openJourney(id: number) {
    const next = this.paths.getNextActivityByPath(id)
    // A journey without a next activity opens nothing.
    if (next) this.ways.goToPath(this.paths.getPathDayById(next.pathDayId))
  }

  private openExercise(id: number, recommendationId?: number) {
    // Read before leaving, so that the exercise knows the screen to come back to.
    const backState = this.navigation.getCurrentState()?.name
    // Rejected for an exercise that is not in the catalogue.
    this.relax.goToRelaxActivity(id, { backState, recommendationId }).catch(() => {})
  }
}
