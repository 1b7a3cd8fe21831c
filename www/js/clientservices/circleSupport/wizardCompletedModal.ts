import { service } from '../../foundation/reactive.ts'
import { escapeMarkup } from '../../helpers/escapeMarkup.ts'
import { t, type TextKey } from '../../texts.ts'
import { CompleteModalService } from '../shell/completeModalService.ts'
import type { NewSupporter, SupporterRole } from './supporter.ts'

/** What the member could do with somebody, by the id of the way in which they help. */
const ROLE_ACTIVITIES: Partial<Record<number, TextKey>> = {
  1: 'CIRCLE_OF_SUPPORT_WIZARD_ROLE_ACTIVITY_1',
  2: 'CIRCLE_OF_SUPPORT_WIZARD_ROLE_ACTIVITY_2',
  3: 'CIRCLE_OF_SUPPORT_WIZARD_ROLE_ACTIVITY_3',
  4: 'CIRCLE_OF_SUPPORT_WIZARD_ROLE_ACTIVITY_4',
  5: 'CIRCLE_OF_SUPPORT_WIZARD_ROLE_ACTIVITY_5',
  6: 'CIRCLE_OF_SUPPORT_WIZARD_ROLE_ACTIVITY_6',
}
const ROLE_ACTIVITIES_DISPLAY_COUNT = 2

/** As markup, for the first of them with whom there is something to suggest. */
export function suggestionsFor(supporters: readonly NewSupporter[], roles: readonly SupporterRole[]) {
  return supporters
    .flatMap(({ name, supporterRoles }) => {
      const role = supporterRoles.find(({ id }) => roles.some((other) => other.id === id))
      const activity = role && ROLE_ACTIVITIES[role.id]
      const values = { supporterName: escapeMarkup(name), activity: activity ? t(activity) : '' }
      return activity ? [t('CIRCLE_OF_SUPPORT_WIZARD_COMPLETE_MODAL_LIST_ITEM', values)] : []
    })
    .slice(0, ROLE_ACTIVITIES_DISPLAY_COUNT)
}

export const wizardCompletedModal = {
  open(supporters: readonly NewSupporter[], roles: readonly SupporterRole[]): Promise<void> {
    const lines = suggestionsFor(supporters, roles).map((line) => `<li>${line}</li>`)
    const suggestions = lines.length > 0 ? `<p>${t('MAYBE_YOU_COULD')}</p><ul>${lines.join('')}</ul>` : ''
    const text = `<h2>${t('CIRCLE_OF_SUPPORT_WIZARD_COMPLETE_MODAL_SUBHEADING')}</h2>
      ${suggestions}<p>${t('CIRCLE_OF_SUPPORT_WIZARD_COMPLETE_MODAL_QUESTION')}</p>`
    // However it is closed.
    return service(CompleteModalService)
      .open(undefined, text, 'OK_THANKS')
      .catch(() => {})
  },
}
