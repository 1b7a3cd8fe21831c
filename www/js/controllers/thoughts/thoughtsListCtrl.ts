import RenamePopup from '../../../views/thoughts/thoughts.rename.popup.vue'
import OptionsModal from '../../../views/thoughts/thoughts.options.modal.vue'
import { AccountService } from '../../clientservices/account/accountService.ts'
import { ActivityService } from '../../clientservices/activities/activityService.ts'
import { SkillsService } from '../../clientservices/activities/skillsService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { requireNetwork } from '../../clientservices/core/requireNetwork.ts'
import { Environment } from '../../clientservices/core/environmentService.ts'
import { isStale } from '../../clientservices/core/httpReply.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { ShellService } from '../../clientservices/shell/shellService.ts'
import { AudioService } from '../../clientservices/thoughts/audioService.ts'
import type { ThoughtRecord } from '../../clientservices/thoughts/thought.ts'
import type { ThoughtActivityKey } from '../../clientservices/thoughts/thoughtActivities.ts'
import { thoughtFlow, type ThoughtActivityOption } from '../../clientservices/thoughts/thoughtFlows.ts'
import { isSaved, isThought } from '../../clientservices/thoughts/thoughtIds.ts'
import { ThoughtsService } from '../../clientservices/thoughts/thoughtsService.ts'
import { service } from '../../foundation/reactive.ts'
import type { ScreenState } from '../../foundation/screenCtrl.ts'
import type { OpenModal } from '../../overlays/modalStack.ts'
import type { SheetChoice } from '../../overlays/views.ts'
import { voiceShortcuts } from '../../platform/voiceShortcuts.ts'
import { t } from '../../texts.ts'
import { ToolScreenCtrl } from '../shared/toolScreenCtrl.ts'

const PAGE = 10
const LONGEST_TITLE = 64
const COMMON_QUESTIONS = 'https://help.tarnwick.example/thoughts'

/** The nine kinds of thought records to begin, and everything that the member has written. */
export class ThoughtsListCtrl extends ToolScreenCtrl {
  private readonly account = service(AccountService)
  private readonly activities = service(ActivityService)
  private readonly audio = service(AudioService)
  private readonly environment = service(Environment)
  private readonly general = service(GeneralService)
  private readonly navigation = service(NavigationService)
  private readonly overlays = service(OverlayService)
  private readonly shell = service(ShellService)
  private readonly skills = service(SkillsService)
  private readonly thoughtsService = service(ThoughtsService)

  /** Newest first. */
  readonly thoughts = this.derived(() =>
    this.audio
      .getThoughts()
      .filter((thought) => !this.audio.isUnfinished(thought))
      .sort((one, other) => other.createdAt - one.createdAt),
  )
  loadingMoreThoughts = false

  /** The kind that the options modal is about, and what can be chosen there. */
  launched: ThoughtActivityKey = 'journal'
  thoughtOptions: (ThoughtActivityOption & { text: string; checked: boolean })[] = []
  private modal: OpenModal | undefined = undefined
  renamePopupData = { title: '' }

  constructor(state: ScreenState) {
    super(state, ['thoughts', 'rethink'])
    this.audio.clearActiveThoughtId()
    this.audio.clearNonPersistedThoughts()
  }

  override beforeEnter() {
    const isNew = this.account.getUserPreference('completed_rethink_intro') !== 'true'
    const remember = () => this.account.setUserPreference('completed_rethink_intro', 'true')
    if (isNew && this.account.isLoggedIn())
      this.shell.showActivityIntroModal('thoughts', () => void remember())
  }

  /** Where the list was left, told once. */
  takeLastRead() {
    const { lastRead } = this.thoughtsService
    this.thoughtsService.lastRead = undefined
    return this.thoughts.findIndex(isThought(lastRead ?? ''))
  }

  getThoughtsLevel() {
    return this.skills.getSkillLevel('thoughts')
  }

  goToSkills() {
    this.shell.goToProgress('skills')
  }

  getActivityTitle(key: ThoughtActivityKey) {
    return t(`THOUGHTS_ACTIVITY_${key.toUpperCase() as Uppercase<ThoughtActivityKey>}`)
  }

  isActivitySuggested(key: ThoughtActivityKey) {
    const suggested = this.skills.getSuggestedActivityId()
    if (key === 'basic' && suggested === 'COMPLETED_ABC_PLUS_THOUGHT_RECORD') return true
    return suggested === thoughtFlow(key).name
  }

  showLaunchActivity(key: ThoughtActivityKey) {
    this.launched = key
    const offered = (thoughtFlow(key).options ?? []).filter(({ show }) => show)
    const suggested = this.skills.getSuggestedActivityId() === 'COMPLETED_ABC_PLUS_THOUGHT_RECORD' ? 1 : 0
    const chosen = key === 'basic' ? suggested : 0
    this.thoughtOptions = offered.map((option, index) => ({
      ...{ ...option, text: t(option.name), checked: index === chosen },
    }))
    const options = { modalId: 'ThoughtOptionsModal', ignoreStatusBar: true, backdropClickToClose: false }
    this.overlays.modal.open({ ...options, template: OptionsModal, vm: this }).then(
      (modal) => (this.modal = modal),
      () => {},
    )
  }

  getActivityDescription() {
    return t(thoughtFlow(this.launched).description)
  }

  closeThoughtModal() {
    if (this.modal) void this.overlays.modal.close(this.modal)
  }

  launchActivity() {
    this.closeThoughtModal()
    const { activityDisplay, activityId, steps } = thoughtFlow(this.launched)
    const leavesLastOut = this.thoughtOptions.find(({ checked }) => checked)?.value === 'cycle'
    const params = {
      activityType: this.launched,
      stepIndex: 0,
      numSteps: leavesLastOut ? steps.length - 1 : steps.length,
      thoughtId: this.audio.createThought(activityDisplay).id,
    }
    if (this.activities.hasCompletedActivity(activityId))
      void this.navigation.navigate(steps[0]!.route, params)
    else void this.navigation.navigate('app.generictextthoughts-help', { ...params, intro: true })
  }

  getThoughtKind(thought: ThoughtRecord) {
    return this.thoughtsService.getThoughtType(thought)
  }

  getThoughtDay({ createdAt }: ThoughtRecord) {
    return this.general.getDateDisplay(new Date(createdAt))
  }

  getThoughtTime({ createdAt }: ThoughtRecord) {
    return this.general.getMinuteDisplay(new Date(createdAt))
  }

  showDetails(thought: ThoughtRecord) {
    const { completionRoute } = thoughtFlow(this.getThoughtKind(thought))
    void this.navigation.navigate(completionRoute, { thoughtId: thought.id, completed: false })
  }

  hasMoreThoughts() {
    return this.thoughts.length < this.audio.getThoughtCount()
  }

  async loadMoreThoughts() {
    if (!this.environment.isOnline()) {
      // The words of the title and the button are the same in every language.
      const options = { title: 'Warning', okText: 'OK, GOT IT.' }
      return this.overlays.popup.alert({ ...options, template: t('THOUGHTS_OFFLINE_LOAD_MORE_PROMPT') })
    }
    this.loadingMoreThoughts = true
    // Those that still wait are not among the server's.
    await this.audio.loadMoreThoughts(this.thoughts.filter(isSaved).length, PAGE).catch(() => {})
    this.loadingMoreThoughts = false
  }

  showActions(thought: ThoughtRecord) {
    this.overlays.actionSheet.show({
      titleText: thought.title,
      buttons: [
        { text: t('RENAME'), icon: 'edit' },
        { text: t('DELETE'), icon: 'trash', isDeletion: true },
      ],
      buttonClicked: (index) =>
        index === 0 ? this.renameThought(thought) : void this.archiveThought(thought),
    })
  }

  get titleError() {
    const { length } = this.renamePopupData.title
    if (length === 0) return t('GENERIC_ERROR_REQUIRED_FIELD')
    return length > LONGEST_TITLE ? t('THOUGHT_TITLE_LENGTH_ERROR') : undefined
  }

  renameThought(thought: ThoughtRecord) {
    this.renamePopupData = { title: thought.title }
    void this.overlays.popup.show({
      template: RenamePopup,
      vm: this,
      buttons: [
        { text: t('CANCEL'), type: 'button-cancel' },
        {
          text: t('SAVE'),
          onTap: (event) => {
            if (this.titleError) event.preventDefault()
            else this.audio.updateThoughtTitle(thought.id, this.renamePopupData.title)
          },
        },
      ],
    })
  }

  async archiveThought(thought: ThoughtRecord) {
    if (!(await this.overlays.confirmDeletion(t('THOUGHTS_REMOVE_PROMPT'), 'REMOVE'))) return
    if (isSaved(thought) && !requireNetwork('THOUGHTS_REMOVE_OFFLINE_PROMPT')) return
    try {
      await this.audio.archiveThought(thought.id)
    } catch (error) {
      if (!isStale(error)) this.general.showToast(t('GENERIC_ERROR'))
    }
  }

  showHelp() {
    const shortcut = {
      identifier: 'tarnwick-thought',
      title: t('SIRI_THOUGHT_SHORTCUT_TITLE'),
      suggestedPhrase: t('SIRI_THOUGHT_SHORTCUT_PHRASE'),
    }
    const choices: (SheetChoice & { run(): void })[] = [
      { text: t('ABOUT_THOUGHTS'), icon: 'help', run: () => this.shell.showActivityIntroModal('thoughts') },
      {
        text: t('VIEW_COMMON_QUESTIONS'),
        icon: 'file',
        run: () => this.general.openInAppBrowserURL(COMMON_QUESTIONS, '_blank'),
      },
    ]
    if (this.account.canUseSiriNotifications())
      choices.push({
        text: t('CREATE_SIRI_SHORTCUT'),
        icon: 'plus',
        run: () => voiceShortcuts.client?.present(shortcut),
      })
    this.overlays.actionSheet.show({
      titleText: t('HELP_LINKS'),
      buttons: choices,
      buttonClicked: (index) => choices[index]!.run(),
    })
  }
}
