/** Names of downloads may come out of links: only a bare one is accepted, which leads to no other folder. */
export function isFileName(text: string) {
  return /^[^\s./\\%?#][^/\\%?#]*$/.test(text)
}
