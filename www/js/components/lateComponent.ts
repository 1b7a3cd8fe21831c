import { defineAsyncComponent, type Component } from 'vue'
import { once } from '../foundation/events.ts'

/** For parts with a large library. In a browser without a network they come as soon as it is back. */
export function lateComponent<Part extends Component>(load: () => Promise<{ default: Part }>) {
  return defineAsyncComponent({
    loader: async () => (await load()).default,
    onError: (_error, retry) => void once('event:online', retry),
  })
}
