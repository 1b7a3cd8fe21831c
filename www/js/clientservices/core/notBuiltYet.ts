/**
 * The answer of a member that others call already and whose feature is still to come: never a false success.
 * The comment beside the member says what it is to do.
 */
export function notBuiltYet(): Promise<never> {
  return Promise.reject(new Error('This part of the app is not built yet'))
}
