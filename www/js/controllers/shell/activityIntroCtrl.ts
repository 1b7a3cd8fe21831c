import { RouterService } from '../../clientservices/shell/routerService.ts'
import type { IntroducedActivity } from '../../clientservices/shell/shellService.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { sceneFor } from '../../helpers/scenes.ts'
import type { TextKey } from '../../texts.ts'

interface Introduction {
  title: TextKey
  text: TextKey
  picture: string
}

const INTRODUCTIONS: Record<IntroducedActivity, Introduction> = {
  relax: { title: 'MEDITATE_HELP_TITLE', text: 'RELAX_HELP_LINE_2', picture: sceneFor('breathing') },
  thoughts: { title: 'THOUGHTS_ACTIVITY', text: 'THOUGHTS_HELP_LINE_2', picture: sceneFor('thoughts') },
  goals: { title: 'EXPERIMENTS_ACTIVITY', text: 'EXPERIMENTS_HELP_SLIDE_2', picture: sceneFor('goals') },
  health: { title: 'HEALTH_ACTIVITY', text: 'HABITS_HELP_LINE_2', picture: sceneFor('mood') },
  hope: { title: 'PERSONAL_FEED_ACTIVITY', text: 'FEED_DESC', picture: sceneFor('calming') },
  community: { title: 'GROUPS', text: 'VIDEO_COMMUNITIES_DESC', picture: sceneFor('people') },
}

/** Says what a tool is for, when it is first opened or when the member asks. */
export class ActivityIntroCtrl extends ModalCtrl<IntroducedActivity> {
  readonly introduction = INTRODUCTIONS[this.modalInstance.data]
  /** Communities and groups share their introduction. */
  readonly title: TextKey =
    this.modalInstance.data === 'community' && service(RouterService).current?.address.includes('communities')
      ? 'COMMUNITIES'
      : this.introduction.title

  closeActivityIntroModal() {
    this.modalInstance.close()
  }
}
