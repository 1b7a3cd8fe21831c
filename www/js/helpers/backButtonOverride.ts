import { NavigationService } from '../clientservices/navigationService.ts'
import { OverlayService } from '../clientservices/overlayService.ts'
import { BACK_PRIORITY, onBackButton } from '../foundation/backButton.ts'
import { service } from '../foundation/reactive.ts'

interface BackQuestion {
  /** Finished markup. */
  message: string
  /** Before the question, for instance to pause a recording. */
  onTap?: () => void
  /** Before the screen is left. */
  onConfirm?: () => void
  onCancel?: () => void
}

const overrides: (() => void)[] = []

/** What the back control on the screen runs in place of going back, while a screen wants to be asked. */
export function backButtonOverride(): (() => void) | undefined {
  return overrides.at(-1)
}

/** The way back asks the member first, until the returned function is called. */
export function addBackButtonOverride({ message, onTap, onConfirm, onCancel }: BackQuestion): () => void {
  const ask = async () => {
    onTap?.()
    if (await service(OverlayService).showConfirm(message)) {
      onConfirm?.()
      service(NavigationService).goBack()
    } else onCancel?.()
  }
  const override = () => void ask()
  overrides.push(override)
  const giveBack = onBackButton(BACK_PRIORITY.override, override)
  return () => {
    giveBack()
    const index = overrides.indexOf(override)
    if (index >= 0) overrides.splice(index, 1)
  }
}
