import { reactive } from 'vue'

/** The finger moves further than the content, which gives way until here. */
const RESISTANCE = 0.45
const FURTHEST = 96
const ENOUGH = 60

/** Follows a finger that pulls the content of a scroller down from its start. `run` may answer a promise. */
export function followPull(run: () => unknown) {
  let start: number | undefined
  const pull = reactive({ distance: 0, isBusy: false })

  async function refresh() {
    pull.isBusy = true
    pull.distance = ENOUGH
    try {
      await run()
    } finally {
      pull.isBusy = false
      pull.distance = 0
    }
  }

  function begin({ touches }: TouchEvent) {
    start = pull.isBusy || touches.length > 1 ? undefined : touches[0]!.clientY
  }

  function move(event: TouchEvent) {
    if (start === undefined) return
    const { scrollTop } = event.currentTarget as Element
    const way = event.touches[0]!.clientY - start
    if (scrollTop > 0 || way <= 0) {
      // It scrolls; what is pulled counts from where it stands at the start again.
      if (scrollTop > 0) start = event.touches[0]!.clientY
      pull.distance = 0
      return
    }
    event.preventDefault()
    pull.distance = Math.min(way * RESISTANCE, FURTHEST)
  }

  function end() {
    if (start === undefined) return
    start = undefined
    if (pull.distance >= ENOUGH) void refresh()
    else pull.distance = 0
  }

  return { pull, refresh, listeners: { touchstart: begin, touchmove: move, touchend: end, touchcancel: end } }
}
