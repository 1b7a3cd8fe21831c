import type { StateParams } from '../../app.routes.ts'
import { AccountService } from '../../clientservices/account/accountService.ts'
import { ActivityService } from '../../clientservices/activities/activityService.ts'
import { DoneService } from '../../clientservices/activities/doneService.ts'
import { SkillsService } from '../../clientservices/activities/skillsService.ts'
import { chooseStep } from '../../clientservices/community/chooseStep.ts'
import { createPost } from '../../clientservices/community/createPost.ts'
import type { GroupPost } from '../../clientservices/community/groups.ts'
import { PostActions } from '../../clientservices/community/postActions.ts'
import { getExperiment, getImagePostSrc, isPostType } from '../../clientservices/community/postData.ts'
import { changePost } from '../../clientservices/community/postEvents.ts'
import { SocialGates } from '../../clientservices/community/socialGates.ts'
import { AccessibilityService } from '../../clientservices/core/accessibilityService.ts'
import { Drafts } from '../../clientservices/core/drafts.ts'
import { reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import { requireNetwork } from '../../clientservices/core/requireNetwork.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { allSteps, isAchieved } from '../../clientservices/goals/goal.ts'
import { GoalsService } from '../../clientservices/goals/goalsService.ts'
import { feedUploadModal, moodDetailModal } from '../../clientservices/hopeBoard/modals.ts'
import { entriesOfDay, getMoodPost } from '../../clientservices/hopeBoard/moodPost.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { ShellService } from '../../clientservices/shell/shellService.ts'
import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import type { ScreenState } from '../../foundation/screenCtrl.ts'
import { calendarDate } from '../../helpers/dates.ts'
import { menu } from '../../overlays/menu.ts'
import { t } from '../../texts.ts'
import { PostList } from '../community/postList.ts'
import { getPostTitle } from '../community/postText.ts'
import { introduceTool } from '../shared/introduceTool.ts'
import { toolHelp } from '../shared/toolHelp.ts'
import { ToolScreenCtrl } from '../shared/toolScreenCtrl.ts'
import type { HopePost } from './feedUploadCtrl.ts'

type Params = StateParams['app.feed']

declare module '../../appEvents.ts' {
  interface AppEvents {
    /** The server has a post whose author has left the board meanwhile, and maybe come back. */
    'event:hopePostArrived': GroupPost
  }
}

declare module '../../clientservices/core/drafts.ts' {
  interface DraftForms {
    /** On its way to the hope board, by its own id. */
    'shared step': { key: string; localId: string }
  }
}

/** The member's private wall: pictures, words and steps that give strength on a hard day. */
export class PersonalFeedCtrl extends ToolScreenCtrl<Params> {
  private readonly actions = service(PostActions)
  private readonly overlays = service(OverlayService)
  readonly list = this.part(PostList)
  /** A step is on its way to the board. */
  submittingPost = false
  /** What has come with the address, to be offered once. */
  private readonly handedIn = handedInBy(this.state.params)
  private readonly isForPicture = this.state.params.contentType === 'image'

  constructor(state: ScreenState<Params>) {
    super(state)
    // A board that is still opening brings it anyway.
    this.on('event:hopePostArrived', (post) => void (this.list.group && this.finishedPost(post)))
    this.openBoard()
    this.onNowOrLater('event:userContextInitialized', () => {
      this.openBoard()
      if (!this.isForPicture) introduceTool('hope')
    })
  }

  override entered() {
    if (!this.handedIn) return
    // A step back to this screen, or a reload, does not offer it again.
    const { groupId, backState } = this.state.params
    service(NavigationService).navigateWithoutReload('app.feed', { groupId, backState })
    this.showUploadModal(this.handedIn)
  }

  get usingScreenReader() {
    return service(AccessibilityService).usingScreenReader
  }

  getHopeLevel() {
    return service(SkillsService).getSkillLevel('hope')
  }

  goToSkills() {
    service(ShellService).goToProgress('skills')
  }

  showHelp() {
    this.overlays.actionSheet.show({ cancelText: t('CANCEL'), ...toolHelp('hope') })
  }

  createNewPost() {
    if (!requireNetwork('PERSONAL_FEED_OFFLINE_ERROR')) return
    const hasStep = allSteps(service(GoalsService).getAccountSubGoals()).some(isAchieved)
    this.overlays.actionSheet.show({
      titleText: t('ADD_TO_PERSONAL_FEED'),
      cancelText: t('CANCEL'),
      ...menu([
        { text: t('ADD_NEW_POST'), icon: 'edit', run: () => this.showUploadModal() },
        hasStep && { text: t('ADD_COMPLETED_GOAL'), icon: 'activity-goal', run: () => this.shareStep() },
      ]),
    })
  }

  showOptions(post: GroupPost) {
    this.overlays.actionSheet.show({
      titleText: t('OPTIONS'),
      cancelText: t('CANCEL'),
      ...menu([
        !this.isPostType(post, 'Experiment') && {
          text: t('EDIT_LOWER'),
          icon: 'edit',
          run: () => this.editPost(post),
        },
        { text: t('DELETE'), icon: 'trash', run: () => this.actions.deletePost(post) },
      ]),
    })
  }

  showReportPost(post: GroupPost) {
    void this.actions.showReportPost(post)
  }

  isPostOwner(post: GroupPost) {
    return this.actions.isPostOwner(post)
  }

  isPostType(post: GroupPost, type: Parameters<typeof isPostType>[1]) {
    return isPostType(this.dataOf(post), type)
  }

  getImagePostSrc(post: GroupPost) {
    return getImagePostSrc(this.dataOf(post))
  }

  getExperiment(post: GroupPost) {
    return getExperiment(this.dataOf(post))
  }

  getExperimentCompletionDate(post: GroupPost) {
    const { achievedRecordedAtString } = this.getExperiment(post)
    return achievedRecordedAtString && calendarDate(new Date(achievedRecordedAtString))
  }

  getMoodPost(post: GroupPost) {
    return getMoodPost(this.dataOf(post))
  }

  showMoodDay(post: GroupPost, day: number) {
    const moods = this.getMoodPost(post)
    if (!moods) return
    const date = new Date(moods.startDate.getTime() + day * 24 * 60 * 60_000)
    void moodDetailModal.show({ date, entries: entriesOfDay(moods, day) }).catch(() => {})
  }

  getPostTitle(post: GroupPost) {
    return getPostTitle(post)
  }

  getPostDate({ createdAt }: GroupPost) {
    return calendarDate(Number(createdAt))
  }

  /** After a start with this screen, only the user context may tell which board is the member's. */
  private openBoard() {
    const { personalGroupId } = service(AccountService).getAccountUser().user ?? {}
    const groupId = Number(personalGroupId ?? this.state.params.groupId)
    if (groupId && groupId !== this.list.groupId) void this.list.open(groupId, 'hotness')
  }

  private dataOf({ id }: GroupPost) {
    return this.list.postDataObjects[id]
  }

  private editPost(post: GroupPost) {
    if (!requireNetwork('PERSONAL_FEED_OFFLINE_ERROR')) return
    this.showUploadModal({ post, postImage: this.getImagePostSrc(post) })
  }

  private showUploadModal(content: Partial<HopePost> = {}) {
    const group = { id: Number(this.list.groupId), groupType: 'PERSONAL' as const }
    const onSaved = (post: GroupPost) => {
      if (content.post) return changePost(post, { title: post.title })
      void this.finishedPost(post)
      const activity = 'ADD_PICTURE_TO_HOPE_FEED'
      service(DoneService).done({ activity, title: activity })
    }
    feedUploadModal.open({ ...content, group, onSaved }).then(
      () => void (content.post || this.showTop()),
      // Whoever has closed the window before the server had the post reads on where they are.
      () => {},
    )
  }

  private async shareStep() {
    const step = await chooseStep(true)
    if (!step || this.submittingPost || service(SocialGates).checkOfflineMode()) return
    const key = String(step.id ?? step.localId)
    const drafts = service(Drafts)
    const tried = drafts.get('shared step')
    // After a failure, the same step goes out as the same post.
    const localId = tried?.key === key ? tried.localId : crypto.randomUUID()
    drafts.keep('shared step', { key, localId })
    const group = { id: Number(this.list.groupId), groupType: 'PERSONAL' as const }
    this.submittingPost = true
    try {
      const post = await createPost({ group, text: '', sharingData: { Experiment: step }, localId })
      drafts.drop('shared step')
      service(ActivityService).recordActivity('ADD_GOAL_TO_HOPE_FEED')
      await this.finishedPost(post)
      this.showTop()
    } catch (error) {
      tellFailure(error, t('CREATE_POST_ERROR'))
    } finally {
      this.submittingPost = false
    }
  }

  /** The server makes the address of its picture, so the board asks for what is new. */
  private async finishedPost(post: GroupPost) {
    if (this.hasEnded) return broadcast('event:hopePostArrived', post)
    try {
      await this.list.posts.catchUp()
    } catch (error) {
      reportUnlessHttp(error, 'The hope board cannot be brought up to date')
      this.list.posts.take([post])
    }
  }

  /** There stands what is new. */
  private showTop() {
    if (this.isShown && !this.hasEnded) service(RouterService).stage.scrollToTop()
  }
}

/** Words, or a picture on the web. Anything else is not offered. */
function handedInBy({ contentToAdd, contentType }: Params): Partial<HopePost> | undefined {
  if (typeof contentToAdd !== 'string' || !contentToAdd) return undefined
  if (!contentType || contentType === 'text') return { text: contentToAdd }
  const isPicture = contentType === 'image' && /^https?:\/\//i.test(contentToAdd)
  return isPicture ? { imageUrl: contentToAdd } : undefined
}
