import '../../css/toast.css'

export interface Toast {
  text: string
  isShort: boolean
  position: 'top' | 'center' | 'bottom'
  onTap?: () => void
}

export interface Toasts {
  /** In place of one that still shows. */
  show(toast: Toast): void
  hide(): void
}

const SHORT = 2500
const LONG = 5000

let shown: HTMLElement | undefined
let timer: ReturnType<typeof setTimeout> | undefined

/** Drawn by the page, on phones as well: those of the platform can neither be tapped nor taken away. */
export const toasts: Toasts = {
  show({ text, isShort, position, onTap }) {
    if (!globalThis.document) return
    toasts.hide()
    const life = isShort ? SHORT : LONG
    shown = document.createElement(onTap ? 'button' : 'div')
    shown.className = `toast toast-${position}`
    shown.textContent = text
    shown.style.setProperty('--life', `${life}ms`)
    shown.onclick = () => {
      toasts.hide()
      onTap?.()
    }
    document.body.append(shown)
    timer = setTimeout(toasts.hide, life)
  },
  hide() {
    clearTimeout(timer)
    shown?.remove()
  },
}
