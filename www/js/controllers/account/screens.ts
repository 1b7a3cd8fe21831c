import Account from '../../../views/account/account.vue'
import Backgrounds from '../../../views/account/backgrounds.vue'
import DiscoverSettings from '../../../views/account/discoverSettings.vue'
import Environments from '../../../views/account/environments.vue'
import Languages from '../../../views/account/languages.vue'
import Notifications from '../../../views/account/notifications.vue'
import Resources from '../../../views/account/resources.vue'
import TimeZones from '../../../views/account/timezones.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { AccountCtrl } from './accountCtrl.ts'
import { BackgroundsCtrl } from './backgroundsCtrl.ts'
import { DiscoverSettingsCtrl } from './discoverSettingsCtrl.ts'
import { EnvironmentCtrl } from './environmentCtrl.ts'
import { LanguageCtrl } from './languageCtrl.ts'
import { NotificationCtrl } from './notificationCtrl.ts'
import { ResourcesCtrl } from './resourcesCtrl.ts'
import { TimeZoneCtrl } from './timeZoneCtrl.ts'

const resources = screen(Resources, ResourcesCtrl)

export const screens: Screens = {
  'app.account': screen(Account, AccountCtrl),
  'app.backgrounds': screen(Backgrounds, BackgroundsCtrl),
  'app.discoverSettings': screen(DiscoverSettings, DiscoverSettingsCtrl),
  'app.environments': screen(Environments, EnvironmentCtrl),
  'app.languages': screen(Languages, LanguageCtrl),
  'app.notifications': screen(Notifications, NotificationCtrl),
  'app.timezones': screen(TimeZones, TimeZoneCtrl),
  'app.resources': resources,
  'app.resources-home': resources,
}
