const clocks = new Map<string, Intl.DateTimeFormat>()

function clockOf(zone: string) {
  let clock = clocks.get(zone)
  if (!clock) {
    // Swedish writes the digits in the order that `Date.parse` reads.
    clock = new Intl.DateTimeFormat('sv-SE', { timeZone: zone, dateStyle: 'short', timeStyle: 'medium' })
    clocks.set(zone, clock)
  }
  return clock
}

/** How far the zone's clocks are ahead of UTC at that time, in milliseconds. */
export function offsetAt(time: number, zone: string) {
  if (Number.isNaN(time)) return time
  const wholeSeconds = Math.floor(time / 1000) * 1000
  return Date.parse(`${clockOf(zone).format(time).replace(' ', 'T')}Z`) - wholeSeconds
}

/** Such as EST, BST or GMT+9. American English knows the short names of America, British those of Europe. */
export function abbreviationAt(time: number, zone: string) {
  if (Number.isNaN(time)) return ''
  const names = ['en-US', 'en-GB'].map(
    (language) =>
      new Intl.DateTimeFormat(language, { timeZone: zone, timeZoneName: 'short' })
        .formatToParts(time)
        .find((part) => part.type === 'timeZoneName')!.value,
  )
  return names.find((name) => !/^GMT./.test(name)) ?? names[0]!
}

export function isKnownZone(zone: string) {
  try {
    return Boolean(clockOf(zone))
  } catch {
    // Older web views lack the ids of zones that were added or renamed later.
    return false
  }
}
