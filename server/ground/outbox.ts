const lastCodes = new Map<string, string>()

/** Nothing here sends e-mails or text messages: they are printed. Tests read the code by itself. */
export function deliver(address: string, message: string, code = '') {
  lastCodes.set(address.toLowerCase(), code)
  if (!process.env.VITEST) console.log(`✉ ${address}: ${message}`)
}

export function lastCodeTo(address: string) {
  return lastCodes.get(address.toLowerCase())
}
