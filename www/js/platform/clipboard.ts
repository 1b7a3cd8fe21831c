import { Clipboard as plugin } from '@capacitor/clipboard'

export interface Clipboard {
  /** Answers whether it can be pasted now. */
  copy(text: string): Promise<boolean>
}

export const clipboard: Clipboard = {
  copy: (text) =>
    plugin.write({ string: text }).then(
      () => true,
      () => false,
    ),
}
