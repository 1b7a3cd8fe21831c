/** What the sample pages work on. */
export interface PageSample {
  close(): void
}
