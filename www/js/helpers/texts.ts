/** Ids from the server are digits only; ids of records made on the device are not. */
export function isNumeric(value: unknown) {
  return /^\d+$/.test(String(value))
}

export function toSentenceCase(text: string) {
  return text.charAt(0).toUpperCase() + text.slice(1).toLowerCase()
}

/** `goalCompleted` becomes `GOAL_COMPLETED`. */
export function convertToUpperCaseWithUnderScore(text: string) {
  return text.replace(/[A-Z]/g, '_$&').toUpperCase()
}

/** On one line, with single spaces. */
export function cleanString(text: string) {
  return text.replace(/\r\n?|\n/g, ' ').replace(/\s{2,}/g, ' ')
}

/** For records made on the device. Never digits only. */
export function generateGUID() {
  return crypto.randomUUID()
}
