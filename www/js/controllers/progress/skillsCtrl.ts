/*
 * Supplies a progress screen with the member's level, percentage and next requirement in five
 * skills. A fixed table holds the texts, icons and colours of each skill, while the numbers come
 * from skillProgress, applied to one skill context that is fetched when the controller is created.
 * The radar sectors and the streak text are worked out once at that moment; the methods for level,
 * byline and percentage calculate anew on each call. The controller also hands itself to the help
 * modal as its view model.
 */
import SkillsHelp from '../../../views/progress/skills.help.vue'
import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { SkillsService } from '../../clientservices/activities/skillsService.ts'
import { HIGHEST_LEVEL, skillProgress, type Skill } from '../../clientservices/progress/skillLevels.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import type { IconName } from '../../components/icon/icons.ts'
import { toolLooks } from '../../components/toneIcon/toolLooks.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { t, type TextKey } from '../../texts.ts'

interface SkillLook {
  id: Skill
  title: TextKey
  /** What completes a level. */
  byline: TextKey
  helpTitle: TextKey
  help: TextKey
  icon: IconName
  /** Tokens: of the sector in the radar, and of the bar in the list. */
  radarColor: string
  barColor: string
  /** Of words beside them. */
  textColor: string
}

const HELP_MODAL = 'SkillsHelpModal'

// prettier-ignore
const SKILLS: readonly SkillLook[] = [
  { id: 'relax', title: 'MEDITATION', byline: 'SKILLS_COMPLETE_RELAX_NEW', helpTitle: 'MEDITATION', help: 'SKILLS_SLIDE_RELAX_DESC', icon: toolLooks.relax.icon, radarColor: 'green', barColor: 'green', textColor: 'green-deep' },
  { id: 'thoughts', title: 'JOURNALING', byline: 'SKILLS_COMPLETE_THOUGHTS_NEW', helpTitle: 'SKILLS_SLIDE_THOUGHTS_HEADLINE', help: 'SKILLS_SLIDE_THOUGHTS_DESC', icon: toolLooks.thoughts.icon, radarColor: 'blue', barColor: 'sky-blue', textColor: 'blue-deep' },
  { id: 'goals', title: 'GROWTH', byline: 'SKILLS_COMPLETE_GOALS_NEW', helpTitle: 'SKILLS_SLIDE_GOALS_HEADLINE', help: 'SKILLS_SLIDE_GOALS_DESC', icon: toolLooks.goals.icon, radarColor: 'orange', barColor: 'light-orange', textColor: 'orange-deep' },
  { id: 'habits', title: 'SELF_CARE', byline: 'SKILLS_COMPLETE_HABITS_NEW', helpTitle: 'SKILLS_SLIDE_HEALTH_HEADLINE', help: 'SKILLS_SLIDE_HEALTH_DESC', icon: toolLooks.habits.icon, radarColor: 'red', barColor: 'red', textColor: 'red-deep' },
  { id: 'hope', title: 'HOPE', byline: 'SKILLS_COMPLETE_HOPE_NEW', helpTitle: 'HOPE', help: 'SKILLS_SLIDE_HOPE_DESC', icon: toolLooks.hope.icon, radarColor: 'purple', barColor: 'purple', textColor: 'purple-deep' },
]

/**
 * The count goes in twice, as the visible number and as a parameter of the text: 3 gives "3", a
 * space and the DAY_STREAK text for 3.
 */
const streakText = (count: string | number) => `${count} ${t('DAY_STREAK', { count })}`

/** How far the member has come in five skills. */
export class SkillsCtrl extends Controller {
  private readonly preferences = service(PreferencesService)
  private readonly overlays = service(OverlayService)
  private readonly skillContext = service(SkillsService).skillContext
  readonly skills = SKILLS
  readonly levels = HIGHEST_LEVEL
  /**
   * Empty when disabledStreak() holds; a missing count is shown as 0. Field initializers run from
   * top to bottom, so preferences must stay above this line, and skillContext above sectors.
   */
  readonly streak = this.preferences.disabledStreak()
    ? ''
    : streakText(this.preferences.getUserPreference('engagement_streak_count') || 0)

  readonly sectors = SKILLS.map(({ id, icon, radarColor }) => ({
    level: this.getSkillLevel(id),
    color: radarColor,
    icon,
  }))

  getSkillLevel(skill: Skill) {
    return skillProgress(skill, this.skillContext).level
  }

  /**
   * No required count, or 0, means that no level is left. With 5 required, the line is the skill's
   * own text, 5, the TIMES text and a full stop.
   */
  getSkillByline({ id, byline }: SkillLook) {
    const { required } = skillProgress(id, this.skillContext)
    return required ? `${t(byline)} ${required} ${t('TIMES')}.` : t('ALL_LEVELS_COMPLETED')
  }

  getSkillPercentage(skill: Skill) {
    return skillProgress(skill, this.skillContext).percentage
  }

  showSkillsHelp() {
    void this.overlays.modal.open({ modalId: HELP_MODAL, template: SkillsHelp, vm: this })
  }

  closeSkillsHelpModal() {
    this.overlays.closeModal(HELP_MODAL)
  }
}
