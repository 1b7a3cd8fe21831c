/** Nothing here sends e-mails or text messages: they are printed, and the last one to each address kept. */
const lastCodes = new Map<string, string>()

export function deliver(address: string, message: string, code = '') {
  lastCodes.set(address.toLowerCase(), code)
  if (!process.env.VITEST) console.log(`✉ ${address}: ${message}${code && ` ${code}`}`)
}

/** For tests. */
export function lastCodeTo(address: string) {
  return lastCodes.get(address.toLowerCase())
}
