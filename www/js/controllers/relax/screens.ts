import Relax from '../../../views/relax/relax.vue'
import RelaxActivityConfig from '../../../views/relax/relax.activityConfig.vue'
import RelaxNarration from '../../../views/relax/relax.narration.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { RelaxActivityConfigCtrl } from './relaxActivityConfigCtrl.ts'
import { RelaxCtrl } from './relaxCtrl.ts'
import { RelaxNarrationCtrl } from './relaxNarrationCtrl.ts'

export const screens = {
  'app.relax': screen(Relax, RelaxCtrl),
  'app.relax-activityConfig': screen(RelaxActivityConfig, RelaxActivityConfigCtrl),
  'app.narration-exercise': screen(RelaxNarration, RelaxNarrationCtrl),
} satisfies Screens
