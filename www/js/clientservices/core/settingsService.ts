import { MemberService, type ContextParts } from './memberService.ts'

type Settings = Record<string, unknown>

/** The switches that the server sets for this member by name. */
export class SettingsService extends MemberService {
  settings: Settings = this.stored('settings', () => ({}))
  protected override readonly contextParts: ContextParts = {
    settings: { form: {}, take: (settings) => this.setSettingsContext(settings) },
  }

  setSettingsContext(settings?: Settings | null) {
    this.settings = settings ?? {}
    this.store('settings')
  }

  isEnabled(settingKey: string) {
    const value = Object.hasOwn(this.settings, settingKey) && this.settings[settingKey]
    return value === true || value === 'true'
  }
}
