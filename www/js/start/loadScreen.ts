import Placeholder from '../../views/shell/placeholder.vue'
import type { Screens, StateName } from '../app.routes.ts'
import { PlaceholderCtrl } from '../controllers/shell/placeholderCtrl.ts'
import { reportCaught } from '../foundation/errors.ts'
import { screen } from '../router/screen.ts'
import type { State } from '../router/states.ts'

const pieces = import.meta.glob<Screens>('../controllers/*/screens.ts', { import: 'screens' })
const modals = import.meta.glob('../controllers/*/modals.ts')
/** Parts with a large library that a single screen needs. */
const parts = [() => import('../components/waveform/waveform.vue')]
export const placeholder = screen(Placeholder, PlaceholderCtrl)

/** The screens of a feature load in one piece, with the first of them. */
export async function loadScreens(feature: string): Promise<Screens | undefined> {
  try {
    return await pieces[`../controllers/${feature}/screens.ts`]?.()
  } catch (error) {
    reportCaught(error, `The screens of ${feature} did not load`)
    return undefined
  }
}

export async function loadScreen({ name, feature }: State<StateName>) {
  return (await loadScreens(feature!))?.[name] ?? placeholder
}

/** Reads what is left, one piece after the other, so that no later screen or modal waits for the network. */
export async function loadAllScreens() {
  // A sign-out leads there at any time, also without a network.
  await loadScreens('login')
  for (const load of [...Object.values(modals), ...Object.values(pieces), ...parts])
    await load().catch(() => {})
}
