import { Device } from '@capacitor/device'
import { onPhone } from './phone.ts'

export interface Locale {
  /** The language that the member prefers, such as "pt-BR"; nothing where the device cannot tell. */
  language(): Promise<string | undefined>
  /** The IANA name of the device's time zone. */
  timeZone(): string
}

/** Newer web views have it, and answer at once: the first object of `Intl` takes a slow phone a tenth of a second. */
const { Temporal } = globalThis as { Temporal?: { Now: { timeZoneId(): string } } }

export const locale: Locale = {
  language: async () =>
    onPhone
      ? Device.getLanguageTag().then(
          ({ value }) => value,
          () => undefined,
        )
      : globalThis.navigator?.language,
  timeZone: () => Temporal?.Now.timeZoneId() ?? Intl.DateTimeFormat().resolvedOptions().timeZone,
}
