import { Drafts } from '../clientservices/core/drafts.ts'
import { RouterService } from '../clientservices/shell/routerService.ts'
import { on } from '../foundation/events.ts'
import { service } from '../foundation/reactive.ts'
import { keepAwake } from '../platform/keepAwake.ts'

const A_WHILE = 60_000
let areSomeLost = false
/** It had gone since the page began. */
let isNetworkBack = false
/** Fields in which the member has written. */
const typed = new WeakSet<EventTarget>()

export function noteLostFiles() {
  areSomeLost = true
}

/** Firefox remembers for the life of a page which files did not load. Those that fail again come with a new one. */
export function followLostFiles() {
  // Switches and sliders send a plain event.
  addEventListener('input', (event) => event instanceof InputEvent && typed.add(event.target!), true)
  on('event:filesMissing', () => {
    if (areSomeLost) void renewPage()
    noteLostFiles()
  })
  on('event:online', () => (isNetworkBack = true))
}

async function renewPage() {
  if (isJustRenewed()) return
  const isReachable = await fetch(location.pathname, { method: 'HEAD', cache: 'no-store' }).then(
    ({ ok }) => ok,
    () => false,
  )
  // Calls, exercises and recordings hold the screen awake. Who needs help in a crisis has its numbers already.
  const isInCrisis = service(RouterService).current?.name.startsWith('app.resources')
  if (!isReachable || keepAwake.isHeld() || isInCrisis || hasUnkeptWords()) return
  await service(Drafts).store()
  location.reload()
}

/** Then the files are missing for another reason than the network, and a new page would not bring them either. */
function isJustRenewed() {
  if (isNetworkBack) return false
  const [start] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  return start?.type === 'reload' && performance.now() < A_WHILE
}

/** Something typed that no draft keeps. */
function hasUnkeptWords() {
  const drafts = service(Drafts)
  const fields = document.querySelectorAll<HTMLInputElement | HTMLTextAreaElement>('textarea, input')
  return [...fields].some((field) => typed.has(field) && field.value.trim() && !drafts.holds(field.value))
}
