type ErrorHandler = (error: unknown, cause?: string) => void

let handle: ErrorHandler = (error, cause) => console.error(cause ?? 'Caught:', error)

/** Every error that was caught on the app's behalf goes on to this one handler. */
export function setErrorHandler(handler: ErrorHandler) {
  handle = handler
}

export function reportCaught(error: unknown, cause?: string) {
  // A question that the member dismissed rejects without a reason: the action that asked just ends.
  if (error !== undefined) handle(error, cause)
}
