import { onUnmounted, readonly, ref, watch } from 'vue'

/** In milliseconds: after this time, a third of the way is left. */
const PACE = 60

interface Options {
  /** The number is a share of a circle: it takes the shorter way round. */
  isRound?: boolean
  /** While true it does not glide: a finger leads. */
  isHeld?: () => boolean
}

/** Follows a number within a few frames, and rests there. Without motion, where the system asks for less. */
export function gliding(target: () => number, { isRound, isHeld }: Options = {}) {
  const shown = ref(target())
  let frame = 0
  let lastTime = 0

  function wayLeft() {
    const way = target() - shown.value
    return isRound ? way - Math.round(way) : way
  }

  function rest() {
    cancelAnimationFrame(frame)
    frame = 0
    shown.value = target()
  }

  function move(time: number) {
    const way = wayLeft()
    if (Math.abs(way) < 0.002) return rest()
    shown.value += way * (1 - Math.exp((lastTime - time) / PACE))
    lastTime = time
    frame = requestAnimationFrame(move)
  }

  watch(target, () => {
    if (isHeld?.() || matchMedia('(prefers-reduced-motion: reduce)').matches) return rest()
    if (frame) return
    lastTime = performance.now()
    frame = requestAnimationFrame(move)
  })
  onUnmounted(() => cancelAnimationFrame(frame))
  return readonly(shown)
}
