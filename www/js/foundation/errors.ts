type ErrorHandler = (error: unknown, cause?: string) => void

let handle: ErrorHandler = (error, cause) => console.error(cause ?? 'Caught:', error)

/** Every error that was caught on the app's behalf goes on to this one handler. */
export function setErrorHandler(handler: ErrorHandler) {
  handle = handler
}

/**
 * For records of the member that cannot be used: the messages of such errors quote them. What is left is the
 * kind of the error and its place in the code.
 */
export function reportWithoutContent(error: unknown, cause: string) {
  const { name, message, stack } = error instanceof Error ? error : new Error()
  const report = new Error(name)
  report.stack = stack?.replace(message, '…')
  handle(report, cause)
}

export function reportCaught(error: unknown, cause?: string) {
  // A question that the member dismissed rejects without a reason: the action that asked just ends.
  if (error !== undefined) handle(error, cause)
}
