import { Clipboard as plugin } from '@capacitor/clipboard'

export interface Clipboard {
  /** Answers whether it can be pasted now. */
  copy(text: string): Promise<boolean>
  /** Lets the member copy it by hand. */
  offer(text: string): void
}

export const clipboard: Clipboard = {
  copy: (text) =>
    plugin.write({ string: text }).then(
      () => true,
      () => false,
    ),
  offer: (text) => void globalThis.prompt?.('Copy to clipboard: Ctrl+C, Enter', text),
}
