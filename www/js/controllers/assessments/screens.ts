import AssessmentBase from '../../../views/assessments/assessment-base.vue'
import AssessmentIntro from '../../../views/assessments/assessment-intro.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { AssessmentBaseCtrl } from './assessmentBaseCtrl.ts'
import { AssessmentsIntroCtrl } from './assessmentsIntroCtrl.ts'

export const screens = {
  'app.assessment-intro': screen(AssessmentIntro, AssessmentsIntroCtrl),
  'app.assessment-question': screen(AssessmentBase, AssessmentBaseCtrl),
} satisfies Screens
