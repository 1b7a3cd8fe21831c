import { Controller } from './controller.ts'

/** A modal's handle on its own opening: what it was given, and the two ways to end it. */
export interface ModalInstance<Data = undefined, Result = void> {
  readonly data: Data
  readonly result: Promise<Result>
  close(value: Result): void
  dismiss(reason?: unknown): void
}

/** The first call of `close` or `dismiss` settles the result; `onSettled` may hear of later ones too. */
export function createModalInstance<Data, Result>(
  data: Data,
  onSettled: () => void,
): ModalInstance<Data, Result> {
  let resolve!: (value: Result) => void
  let reject!: (reason?: unknown) => void
  const result = new Promise<Result>((...settle) => ([resolve, reject] = settle))
  // Many openers never ask for the result.
  result.catch(() => {})
  return {
    data,
    result,
    close(value) {
      resolve(value)
      onSettled()
    },
    dismiss(reason) {
      reject(reason)
      onSettled()
    },
  }
}

/** Stands behind a modal of its own. It exists before the modal shows and ends with it. */
export abstract class ModalCtrl<Data = undefined, Result = void> extends Controller {
  protected readonly modalInstance: ModalInstance<Data, Result>

  constructor(modalInstance: ModalInstance<Data, Result>) {
    super()
    this.modalInstance = modalInstance
  }
}
