import Onboarding from '../../../views/onboarding/onboarding.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { OnboardingCtrl } from './onboardingCtrl.ts'

export const screens = {
  'app.onboarding': screen(Onboarding, OnboardingCtrl),
  'app.userOnboarding': screen(Onboarding, OnboardingCtrl),
} satisfies Screens
