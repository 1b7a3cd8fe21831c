import Explore from '../../../views/explore/explore.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { ExploreCtrl } from './exploreCtrl.ts'

export const screens = {
  'app.explore': screen(Explore, ExploreCtrl),
  'app.tools': screen(Explore, ExploreCtrl),
} satisfies Screens
