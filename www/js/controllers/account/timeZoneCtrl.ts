import { LocaleService } from '../../clientservices/account/localeService.ts'
import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'

/** The zone in which the member reads the times of sessions and messages. */
export class TimeZoneCtrl extends ScreenCtrl {
  private readonly locale = service(LocaleService)
  private readonly preferences = service(PreferencesService)
  zones: { id: string; name: string }[] = []
  /** The device's, while the member has not chosen. */
  zoneInForce = ''
  hasFailed = false
  /** The screen stands still. */
  hasEntered = false

  constructor(state: ScreenState) {
    super(state)
    void this.listZones()
  }

  override entered() {
    this.hasEntered = true
  }

  get timeZone() {
    return this.preferences.getUserPreference('preferred_timezone') ?? ''
  }

  updateTimeZone(id: string) {
    return this.preferences.setUserPreference('preferred_timezone', id)
  }

  async listZones() {
    this.hasFailed = false
    try {
      this.zoneInForce = await this.locale.getListedZone(this.locale.getUserTimeZone())
      const ids = await this.locale.getTimeZones()
      this.zones = ids.map((id) => ({ id, name: id.replaceAll('_', ' ') }))
    } catch {
      // A browser without a network does not have the file.
      this.hasFailed = true
    }
  }
}
