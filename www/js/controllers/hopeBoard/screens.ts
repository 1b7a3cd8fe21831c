import Feed from '../../../views/hopeBoard/feed.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { PersonalFeedCtrl } from './personalFeedCtrl.ts'

export const screens = {
  'app.feed': screen(Feed, PersonalFeedCtrl),
  'app.paths-feed': screen(Feed, PersonalFeedCtrl),
} satisfies Screens
