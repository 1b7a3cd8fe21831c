/** Lets reads run side by side after all earlier writes, and each write alone. */
export class Turns {
  private lastWrite: Promise<unknown> = Promise.resolve()
  private allBefore: Promise<unknown> = Promise.resolve()

  read<T>(operation: () => Promise<T>): Promise<T> {
    const result = this.lastWrite.then(operation)
    this.allBefore = Promise.allSettled([this.allBefore, result])
    return result
  }

  /** Encryption takes its time: without waiting, a quick removal could overtake a slow write. */
  write<T>(operation: () => Promise<T>): Promise<T> {
    const result = this.allBefore.then(operation)
    this.lastWrite = this.allBefore = Promise.allSettled([result])
    return result
  }
}

/** A write that has its turn with all of them. */
export function writeAlone<T>(all: readonly Turns[], operation: () => Promise<T>): Promise<T> {
  let begin!: (result: Promise<T>) => void
  const result = new Promise<T>((resolve) => (begin = resolve))
  const areFree = all.map(
    (turns) =>
      new Promise<void>((isFree) => {
        void turns
          .write(() => {
            isFree()
            return result
          })
          .catch(() => {})
      }),
  )
  void Promise.all(areFree).then(() => begin(operation()))
  return result
}
