import { service } from '../../foundation/reactive.ts'
import { FilesMissing } from '../../overlays/loadFiles.ts'
import { errorText } from './errorText.ts'
import { OverlayService } from '../shell/overlayService.ts'
import { isStale } from './httpReply.ts'

const showAlert = (text: string): unknown => service(OverlayService).showAlert(text)

/**
 * Tells the member that something did not work: in the given words, as markup, or in the server's own. Keeps silent
 * when they have signed out meanwhile, or have dismissed what they were asked, which rejects without a reason.
 */
export function tellFailure(error: unknown, text = errorText(error), tell = showAlert): unknown {
  if (error !== undefined && !isStale(error) && !(error instanceof FilesMissing)) return tell(text)
}
