import { beforeEach, expect, it } from 'vitest'
import { forgetServices, service } from '../../foundation/reactive.ts'
import { FEATURE_FLAGS, FeatureService } from './featureService.ts'
import { SettingsService } from './settingsService.ts'
import { StorageService } from './storageService.ts'

beforeEach(async () => {
  forgetServices()
  await service(StorageService).initialize()
})

async function restart() {
  // Writes are done in the order of the calls, so this read waits for them.
  await service(StorageService).getItemAsync('settings')
  forgetServices()
  await service(StorageService).initialize()
  await service(FeatureService).initFromLocalStorage()
  await service(SettingsService).initFromLocalStorage()
}

const features = (...names: (keyof typeof FEATURE_FLAGS)[]) =>
  names.filter((name) => service(FeatureService).isAnyFeatureEnabled(FEATURE_FLAGS[name]))

it('offers what the server does not switch off, and the same after a restart', async () => {
  const tools = ['Relax', 'Health', 'Hope', 'Thought', 'Goals', 'GuidedJourney']
  const allToolsOff = Object.fromEntries(tools.map((tool) => [`activeTools${tool}`, false]))

  service(FeatureService).initialize({ featureContext: { ...allToolsOff, activeYourTeam: null } })
  await restart()
  expect(
    features('ALL_TOOLS', 'TOOLS_RELAX', 'YOUR_TEAM', 'HOME_GUIDED_JOURNEY', 'EMERGENCY_RESOURCES'),
  ).toEqual(['HOME_GUIDED_JOURNEY', 'EMERGENCY_RESOURCES'])

  service(FeatureService).initialize({ featureContext: { activeToolsRelax: 0, activeYourTeam: 'false' } })
  expect(features('ALL_TOOLS', 'TOOLS_RELAX', 'YOUR_TEAM')).toEqual(['ALL_TOOLS', 'YOUR_TEAM'])

  service(FeatureService).initialize({})
  expect(features('TOOLS_RELAX')).toEqual(['TOOLS_RELAX'])
})

it('takes only a clear yes for a setting, also after a restart', async () => {
  const settings = { yes: true, text: 'true', shouted: 'TRUE', number: 1, no: 'false' }
  service(SettingsService).setSettingsContext(settings)
  await restart()
  const isOn = (key: string) => service(SettingsService).isEnabled(key)
  expect([...Object.keys(settings), 'missing', 'toString'].filter(isOn)).toEqual(['yes', 'text'])

  service(SettingsService).setSettingsContext(undefined)
  await restart()
  expect(isOn('yes')).toBe(false)
})
