/** Runs what it is given one after another, in the order of the calls, whatever becomes of each. */
export function inTurn(first: Promise<void> = Promise.resolve()) {
  let last = first
  return <T>(run: () => Promise<T>): Promise<T> => {
    const result = last.then(run)
    last = result.then(
      () => {},
      () => {},
    )
    return result
  }
}
