import { Controller } from '../../foundation/controller.ts'
import type { ScreenChange } from '../../router/change.ts'

const RENAMED: Record<string, string> = {
  'app-userOnboarding': 'app-onboarding',
  'app-progress-moodTab': 'app-progress-mood',
}

function classOf(stateName: string) {
  // Only the first dot: the name of a deeper state keeps its others.
  const name = stateName.replace('.', '-')
  return RENAMED[name] ?? name
}

/** Styles can hang on the screen that is shown: `app-home` for `app.home`. */
export class PageClasses extends Controller {
  names: string[] = []

  constructor() {
    super()
    this.on('event:screenChanged', (change) => this.change(change))
  }

  private change({ target }: ScreenChange) {
    const last = this.names.at(-1)
    const next = classOf(target.name)
    this.names = [next]
    if (next !== 'app-login' || last !== 'app-onboarding') return
    // The look of the onboarding stays until it has slid away.
    this.names = [last, next]
    this.later(350, () => (this.names = this.names.filter((name) => name !== last)))
  }
}
