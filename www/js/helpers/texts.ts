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

/** Each name and each value on a line of its own, also those of records inside. What has no value is left out. */
export function toMultilineText(data?: object | null): string {
  const lines = (record: object): unknown[] =>
    Object.entries(record)
      .filter(([, value]) => value !== null && value !== undefined)
      .flatMap(([name, value]) => [name, ...(typeof value === 'object' ? lines(value) : [value])])
  return lines(data ?? {}).join('\r\n')
}
