import type { InjectionKey } from 'vue'

/** What covers a page whole puts the page out of reach until it calls the returned function. */
export const coverPageKey: InjectionKey<() => () => void> = Symbol('cover page')
