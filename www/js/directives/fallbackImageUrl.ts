import type { Directive } from 'vue'

/** Shown in place of a picture that does not load. */
export const vFallbackImageUrl: Directive<HTMLImageElement, string | undefined> = {
  mounted(image, { value: url }) {
    if (url) image.addEventListener('error', () => (image.src = url), { once: true })
  },
}
