import { exploreTabIcon } from '../../helpers/exploreTabIcon.ts'
import { t, type TextKey } from '../../texts.ts'

/** What a finished wizard says: a heading, and where the tool is found, which screen readers hear in words. */
export function wizardCompletedText(heading: string, body: TextKey, spokenBody: TextKey) {
  return `<h2>${heading}</h2>
    <p class="for-screen-readers">${t(spokenBody)}</p>
    <p aria-hidden="true">${t(body, { exploreTabIcon })}</p>`
}
