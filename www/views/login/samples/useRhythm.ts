import { onMounted, onUnmounted } from 'vue'

/** Keeps a sample alive, unless the member wants less motion. */
export function useRhythm(milliseconds: number, beat: () => void) {
  let timer: ReturnType<typeof setInterval> | undefined
  onMounted(() => {
    if (!matchMedia('(prefers-reduced-motion: reduce)').matches) timer = setInterval(beat, milliseconds)
  })
  onUnmounted(() => clearInterval(timer))
}
