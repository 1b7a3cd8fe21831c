import { Drafts } from '../clientservices/core/drafts.ts'
import { RouterService } from '../clientservices/shell/routerService.ts'
import { service } from '../foundation/reactive.ts'
import { appWindow } from '../platform/appWindow.ts'
import { keepAwake } from '../platform/keepAwake.ts'

/** Fields in which the member has written. */
const typed = new WeakSet<EventTarget>()
let lastTyped: InputEvent | undefined

export function followTyping() {
  const note = (event: Event) => {
    // Switches and sliders send a plain one.
    if (!(event instanceof InputEvent)) return
    typed.add(event.target!)
    lastTyped = event
  }
  addEventListener('input', note, true)
}

/** Whoever has waited longer has gone on with the page as it is. */
const PATIENCE = 5000

/** Unless the member would lose something by it. */
export async function renewPage() {
  const signal = AbortSignal.timeout(PATIENCE)
  const typedBefore = lastTyped
  const isReachable = await fetch(location.pathname, { method: 'HEAD', cache: 'no-store', signal }).then(
    ({ ok }) => ok,
    () => false,
  )
  // Calls, exercises and recordings hold the screen awake; a lesson may play without.
  const isBusy = keepAwake.isHeld() || navigator.mediaSession?.playbackState === 'playing'
  // Who needs help in a crisis has its numbers already.
  const isInCrisis = service(RouterService).current?.name.startsWith('app.resources')
  // The next letters would meet no field.
  const isTyping = lastTyped !== typedBefore
  if (!isReachable || isBusy || isInCrisis || isTyping || hasUnkeptEntries()) return
  if (await service(Drafts).outlivePage()) appWindow.reload()
}

/** Something typed that no draft keeps, or a picture of this device that is to be sent. */
function hasUnkeptEntries() {
  if (document.querySelector('img[src^="blob:"]')) return true
  const drafts = service(Drafts)
  const fields = document.querySelectorAll<HTMLInputElement | HTMLTextAreaElement>('textarea, input')
  return [...fields].some((field) => typed.has(field) && field.value.trim() && !drafts.holds(field.value))
}
