import { ref } from 'vue'

interface Ring {
  /** Where the finger is, as seen from the middle. */
  follow(x: number, y: number): void
  /** The finger has left the ring. */
  leave(event: PointerEvent): void
}

/** Lets a finger turn the handle of a ring, also from outside it. */
export function turning({ follow, leave }: Ring) {
  const isHeld = ref(false)

  function followFinger({ currentTarget, clientX, clientY }: PointerEvent) {
    const { left, top, width, height } = (currentTarget as Element).getBoundingClientRect()
    follow(clientX - left - width / 2, clientY - top - height / 2)
  }

  const listeners = {
    pointerdown(event: PointerEvent) {
      if (!event.isPrimary || event.button > 0) return
      ;(event.currentTarget as Element).setPointerCapture(event.pointerId)
      // Not held yet: the handle glides to where the ring was touched.
      followFinger(event)
    },
    pointermove(event: PointerEvent) {
      if (!(event.currentTarget as Element).hasPointerCapture(event.pointerId)) return
      isHeld.value = true
      followFinger(event)
    },
    lostpointercapture(event: PointerEvent) {
      isHeld.value = false
      leave(event)
    },
  }
  return { isHeld, listeners }
}
