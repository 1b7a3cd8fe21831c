import { Service, service } from '../foundation/reactive.ts'
import { StorageService } from './storageService.ts'

type Settings = Record<string, unknown>

/** The switches that the server sets for this member by name. */
export class SettingsService extends Service {
  private readonly storage = service(StorageService)
  private settings: Settings = {}

  async initFromLocalStorage() {
    const stored = await this.storage.getItemAsync('settings')
    if (stored) this.settings = JSON.parse(stored) as Settings
  }

  setSettingsContext(settings?: Settings | null) {
    this.settings = settings ?? {}
    this.storage.setItem('settings', JSON.stringify(this.settings))
  }

  isEnabled(settingKey: string) {
    const value = Object.hasOwn(this.settings, settingKey) && this.settings[settingKey]
    return value === true || value === 'true'
  }
}
