import { service } from '../../foundation/reactive.ts'
import { t, type TextKey } from '../../texts.ts'
import { OverlayService } from '../shell/overlayService.ts'
import { Environment } from './environmentService.ts'

/** Answers whether the app has a network. Without one, the member is told what has to wait for it. */
export function requireNetwork(offlineKey: TextKey) {
  const isOnline = service(Environment).isOnline()
  if (!isOnline) void service(OverlayService).showAlert(t(offlineKey))
  return isOnline
}
