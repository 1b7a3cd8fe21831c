import { AppRatingService } from '../../clientservices/account/appRatingService.ts'
import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { ProfileService } from '../../clientservices/account/profileService.ts'
import { HomeworkService } from '../../clientservices/activities/homeworkService.ts'
import type { SuggestedActivities } from '../../clientservices/activities/suggestions.ts'
import { AssessmentsService } from '../../clientservices/assessments/assessmentsService.ts'
import { AppointmentsService } from '../../clientservices/careTeam/appointmentsService.ts'
import { Environment } from '../../clientservices/core/environmentService.ts'
import { FEATURE_FLAGS, FeatureService } from '../../clientservices/core/featureService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import type { FeedItemType } from '../../clientservices/home/feed.ts'
import { FeedService } from '../../clientservices/home/feedService.ts'
import { NpsAnswers } from '../../clientservices/home/npsAnswers.ts'
import { PathService } from '../../clientservices/paths/pathService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { AssessmentFeedItemCtrl } from '../assessments/assessmentFeedItemCtrl.ts'
import { AppointmentCards } from '../careTeam/appointmentCards.ts'
import { CommunityFeedItemCtrl } from './communityFeedItemCtrl.ts'
import { ContentCards } from './contentCards.ts'
import { DailyCardsCtrl } from './dailyCardsCtrl.ts'
import { FeatureFeedItem } from './featureFeedItem.ts'
import { feedFunctions } from './feedFunctions.ts'
import { PathFeedItemCtrl } from './pathFeedItemCtrl.ts'
import { ProgressHomeCtrl } from './progressHomeCtrl.ts'
import { RecommendationsCtrl } from './recommendationsCtrl.ts'
import { RecommendFeedItemCtrl } from './recommendFeedItemCtrl.ts'
import { SuggestionsCtrl } from './suggestionsCtrl.ts'

/** Cards that the server can switch off. */
const FLAGS = {
  path: FEATURE_FLAGS.HOME_GUIDED_JOURNEY,
  progress: FEATURE_FLAGS.HOME_MOOD_GRAPH,
  feature: FEATURE_FLAGS.HOME_FEATURE_FEEDS,
  tools: FEATURE_FLAGS.ALL_TOOLS,
  quote: FEATURE_FLAGS.HOME_DAILY_HOPE,
  relax: FEATURE_FLAGS.HOME_FREE_MEDITATIONS,
  playlist: FEATURE_FLAGS.HOME_PLAYLISTS,
  community: FEATURE_FLAGS.HOME_CURATED_COMMUNITY,
}

const TWO_DAYS = 48 * 60 * 60_000

/** What the feed takes over from Home. */
interface Home {
  readonly suggestedActivities?: SuggestedActivities
}

/** Decides which cards the feed shows. Each has a controller of its own. */
export class DiscoverCtrl extends Controller {
  private readonly profile = service(ProfileService)
  private readonly preferences = service(PreferencesService)
  private readonly rating = service(AppRatingService)
  private readonly appointments = service(AppointmentsService)
  private readonly assessments = service(AssessmentsService)
  private readonly environment = service(Environment)
  private readonly features = service(FeatureService)
  private readonly feed = service(FeedService)
  private readonly general = service(GeneralService)
  private readonly homework = service(HomeworkService)
  private readonly npsAnswers = service(NpsAnswers)
  private readonly paths = service(PathService)
  private readonly home: Home

  private readonly contentCards = this.part(ContentCards)
  readonly sessions = this.part(AppointmentCards, () => this.getAppointmentItems())
  readonly offers = this.part(AppointmentCards, () => this.getOffers(), { isAd: true })
  readonly checkin = this.part(AssessmentFeedItemCtrl)
  readonly community = this.part(CommunityFeedItemCtrl)
  readonly daily = this.part(DailyCardsCtrl)
  readonly progress = this.part(ProgressHomeCtrl)
  readonly recommendations = this.part(RecommendationsCtrl)
  readonly suggestions = this.part(SuggestionsCtrl)
  path?: PathFeedItemCtrl
  recommend?: RecommendFeedItemCtrl
  shouldShowRatingItem = false
  sendingValidation = false

  constructor(home: Home) {
    super()
    this.home = home
    this.on('event:userContextInitialized', () => {
      this.contentCards.renew({ isNewContext: true })
      this.initializeFeed()
    })
    this.on('event:online', () => this.initializeFeed())
    this.on('event:feedPathItem', () => this.followHome())
    this.on('event:completedJourneyIntro', () => this.updatePath({ isNew: true }))
    this.on('request:refreshFeedContext', () => void this.refresh())
    this.initializeFeed()
  }

  /** Each time Home is entered. */
  entered() {
    this.community.initialize()
  }

  /** Without any card of the server, the app adds none of its own. */
  get isEmpty() {
    return !this.feed.getFeedItems()?.length
  }

  /** Booked, and near or under way. */
  private getAppointmentItems() {
    const { appointments = [] } = this.appointments.getAppointmentContext()
    const now = Date.now()
    return appointments.filter((appointment) => {
      const { startTime } = appointment
      const isOpen = startTime > now || this.appointments.canStartAppointment(appointment)
      return startTime < now + TWO_DAYS && isOpen
    })
  }

  private getOffers() {
    const offered = this.feed.getAllItemsOfType('suggested_appointment')
    return offered.flatMap(({ appointment }) => appointment ?? [])
  }

  get showCheckinAssessment() {
    const id = this.feed.getItemOfType('checkin')?.assessmentRequestId
    return id !== undefined && !this.assessments.isAssessmentRequestComplete(id)
  }

  readonly brazeCards = this.derived(() =>
    this.contentCards.cards.map((card) => {
      return new FeatureFeedItem(card, () => this.contentCards.dismiss(card.id!))
    }),
  )

  readonly featureItems = this.derived(() => {
    const items = this.showFeedItem('feature') ? this.feed.getAllItemsOfType('feature') : []
    return items.map(({ params }) => new FeatureFeedItem(params))
  })

  get therapy() {
    const item = this.feed.getItemOfType('therapy')
    const isHidden = this.environment.isOnline() ? item?.dismissed : this.feed.wasDownVoted('therapy')
    return isHidden ? undefined : item
  }

  openTherapy() {
    feedFunctions.trackFeedItemClick('therapy')
    this.recommendations.openTherapy()
  }

  removeTherapy() {
    feedFunctions.showOptionsForRemove('therapy')
  }

  get shouldShowEmailValidationItem() {
    return !this.profile.isEmailValidated()
  }

  async handleEmailValidationClick() {
    if (this.sendingValidation) return
    this.sendingValidation = true
    // The account tells the member how it went.
    await this.profile.resendValidationEmail().catch(() => {})
    this.sendingValidation = false
  }

  get showQuote() {
    return this.showsDaily('quote') && this.environment.isOnline()
  }

  get showRelax() {
    return this.showsDaily('relax')
  }

  get showPlaylist() {
    return this.showsDaily('playlist')
  }

  get showCommunity() {
    return this.showsDaily('community')
  }

  get showNPS() {
    const id = this.recommend?.request.id
    return (
      id !== undefined && !this.assessments.isAssessmentRequestComplete(id) && !this.npsAnswers.isWaiting(id)
    )
  }

  /** As a list: it comes late, and the feed makes room for it where nobody sees it move. */
  readonly questions = this.derived(() => {
    return this.recommend?.question && this.showNPS ? [this.recommend] : []
  })

  handleRatingItemClick() {
    void this.preferences.setUserPreference('tapped_rate_app_tile', true)
    this.shouldShowRatingItem = false
    this.rating.forceAppRatingPrompt()
  }

  showFeedItem(name: keyof typeof FLAGS) {
    return this.features.isAnyFeatureEnabled(FLAGS[name])
  }

  private showsDaily(type: FeedItemType & keyof typeof FLAGS) {
    return this.showFeedItem(type) && this.feed.hasItemOfType(type) && !this.feed.wasDownVoted(type)
  }

  private initializeFeed() {
    const today = this.general.getTodayString()
    // Once, also while the first request is under way.
    if (this.preferences.getUserPreference('last_discover_view_date') !== today)
      void this.preferences.setUserPreference('last_discover_view_date', today)
    this.contentCards.fetch()
    this.community.initialize()
    this.shouldShowRatingItem = this.isDayToAskForRating()
    this.updateRecommend()
    this.followHome()
  }

  private async refresh() {
    // A finished step is known here before the server answers.
    this.updatePath()
    try {
      await this.feed.refreshFeedContext()
    } catch (error) {
      reportUnlessHttp(error, 'The feed cannot be renewed')
      return
    }
    this.contentCards.renew()
    if (!this.hasEnded) this.initializeFeed()
  }

  private followHome() {
    this.suggestions.suggestedActivities = this.home.suggestedActivities
    this.updatePath()
  }

  /** The card stays, with its words, as long as its step is the next one. */
  private updatePath({ isNew = false } = {}) {
    const next = this.paths.getNextPathActivity(this.homework.getNewestJourneyHomework())
    if (!isNew && next?.id === this.path?.activity.id) return
    this.path?.end()
    this.path = next && this.part(PathFeedItemCtrl, next)
  }

  private updateRecommend() {
    const id = this.feed.getItemOfType('nps')?.assessmentRequestId
    const request = id === undefined ? undefined : this.assessments.getAssessmentRequestById(id)
    if (!request || request.id === this.recommend?.request.id) return
    if (!this.assessments.isAssessmentRequestComplete(request.id))
      this.recommend = this.part(RecommendFeedItemCtrl, request)
  }

  /** On the day of the last question, and before the first one on every other working day. */
  private isDayToAskForRating() {
    if (this.preferences.getUserPreference('tapped_rate_app_tile') === 'true') return false
    const lastAsked = plainStore.get('lastAppRatingDay')
    if (lastAsked) return lastAsked === this.general.getTodayString()
    return new Date().getDay() % 2 === 1 && !this.preferences.getUserPreference('viewed_rate_app_popup')
  }
}
