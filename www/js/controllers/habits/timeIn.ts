/** The time in a parameter of an address: milliseconds or a date-time text. */
export function timeIn(param: unknown) {
  const text = String(param ?? '')
  const time = new Date(/^\d+$/.test(text) ? Number(text) : text)
  return Number.isNaN(+time) ? undefined : time
}
