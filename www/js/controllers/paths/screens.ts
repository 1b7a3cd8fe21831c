/*
 * Ties each address of the journeys to its view and the controller behind it, as one table for the
 * router.
 */
import Day from '../../../views/paths/day.vue'
import Infocard from '../../../views/paths/infocard/infocard.vue'
import JourneyIntro from '../../../views/paths/journey.intro.vue'
import Path from '../../../views/paths/path.vue'
import Paths from '../../../views/paths/paths.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { InfoCardCtrl } from './infoCardCtrl.ts'
import { JourneyHelpCtrl } from './journeyHelpCtrl.ts'
import { PathCtrl } from './pathCtrl.ts'
import { PathDayCtrl } from './pathDayCtrl.ts'
import { PathsCtrl } from './pathsCtrl.ts'

/**
 * `satisfies` checks the table against `Screens` but keeps its own narrower type, so the exact
 * addresses stay known to whoever imports it.
 */
export const screens = {
  'app.paths': screen(Paths, PathsCtrl),
  'app.path': screen(Path, PathCtrl),
  'app.path-day': screen(Day, PathDayCtrl),
  'app.journey-help': screen(JourneyIntro, JourneyHelpCtrl),
  'app.infocard': screen(Infocard, InfoCardCtrl),
} satisfies Screens
