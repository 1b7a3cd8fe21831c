import BreatheExercise from '../../../views/relax/breathe.exercise.vue'
import BreatheHelp from '../../../views/relax/breathe.help.vue'
import BreatheRecord from '../../../views/relax/breathe.record.vue'
import Relax from '../../../views/relax/relax.vue'
import RelaxActivityConfig from '../../../views/relax/relax.activityConfig.vue'
import RelaxNarration from '../../../views/relax/relax.narration.vue'
import RelaxRecordHelp from '../../../views/relax/relax.record.help.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { BreatheExerciseCtrl } from './breatheExerciseCtrl.ts'
import { BreatheHelpCtrl } from './breatheHelpCtrl.ts'
import { BreatheRecordCtrl } from './breatheRecordCtrl.ts'
import { RelaxActivityConfigCtrl } from './relaxActivityConfigCtrl.ts'
import { RelaxCtrl } from './relaxCtrl.ts'
import { RelaxNarrationCtrl } from './relaxNarrationCtrl.ts'
import { RelaxRecordHelpCtrl } from './relaxRecordHelpCtrl.ts'

export const screens = {
  'app.relax': screen(Relax, RelaxCtrl),
  'app.relax-activityConfig': screen(RelaxActivityConfig, RelaxActivityConfigCtrl),
  'app.breathe-help': screen(BreatheHelp, BreatheHelpCtrl),
  'app.relax-record-help': screen(RelaxRecordHelp, RelaxRecordHelpCtrl),
  'app.breathe-record': screen(BreatheRecord, BreatheRecordCtrl),
  'app.breathe-exercise': screen(BreatheExercise, BreatheExerciseCtrl),
  'app.narration-exercise': screen(RelaxNarration, RelaxNarrationCtrl),
} satisfies Screens
