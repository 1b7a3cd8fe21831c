import { Share as plugin } from '@capacitor/share'

export interface Share {
  /** Opens the system's share sheet. Without one nothing happens. */
  open(text: string, url: string): void
}

export const share: Share = {
  // Rejected when the member closes the sheet, or where there is none.
  open: (text, url) => void plugin.share({ text, url }).catch(() => {}),
}
