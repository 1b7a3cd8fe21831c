import type { Directive } from 'vue'

/** On what shows messages with links to hosted films: calls the function with the id of the film that was tapped. */
export const vVideoCompile: Directive<HTMLElement, (videoId: string) => unknown> = {
  mounted(element, { value: play }) {
    element.addEventListener('click', (event) => {
      const link = (event.target as Element).closest<HTMLAnchorElement>('a[name="VideoLink"]')
      if (!link) return
      event.preventDefault()
      play(link.hash.slice(1))
    })
  },
}
