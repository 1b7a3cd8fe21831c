/** Keys of what the server does not have yet: a wipe can spare it, and its writes wait for no others. */
export function holdsUnsent(key: string) {
  return key.startsWith('offline')
}
