import { service } from '../foundation/reactive.ts'
import type { Modal } from './modal.ts'
import { ModalStack, type ModalOptions } from './modalStack.ts'

type DataArgument<Data> = undefined extends Data ? [data?: Data] : [data: Data]

/**
 * A modal that others open by a function, without loading it before:
 *
 *     export const goalHelp = createModal({
 *       modalId: 'GoalHelp',
 *       load: async () => (await import('../controllers/goals/modals.ts')).goalHelp,
 *     })
 *     const answer = await goalHelp.open({ goalId })
 */
export function createModal<Data, Result>(
  options: ModalOptions & { load: () => Promise<Modal<Data, Result>> },
) {
  /** Fulfilled as soon as it lies over the screen. */
  const show = (...[data]: DataArgument<Data>) =>
    service(ModalStack).openOwn(options, options.load, data as Data)
  return {
    show,
    /** The outcome. A dismissal and a refused second open reject it without a value. */
    open(...[data]: DataArgument<Data>): Promise<Result> {
      return service(ModalStack).ask(options, options.load, data as Data)
    },
    async dismiss() {
      const stack = service(ModalStack)
      const modal = stack.byId(options.modalId)
      if (modal) await stack.close(modal)
    },
  }
}
