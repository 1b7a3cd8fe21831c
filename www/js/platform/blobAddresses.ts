/** Under which players and pictures of the page open the content of files that have no address of their own. */
export class BlobAddresses {
  private readonly known = new Map<string, string>()
  private readonly read: (path: string) => Promise<Blob | undefined>

  constructor(read: (path: string) => Promise<Blob | undefined>) {
    this.read = read
  }

  async get(path: string) {
    if (!this.known.has(path)) {
      const content = await this.read(path)
      if (!content) return undefined
      this.known.set(path, URL.createObjectURL(content))
    }
    return this.known.get(path)
  }

  /** The file has changed, or is gone. */
  forget(path: string) {
    URL.revokeObjectURL(this.known.get(path) ?? '')
    this.known.delete(path)
  }
}
