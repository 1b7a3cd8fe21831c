// @vitest-environment jsdom
import { expect, it } from 'vitest'
import { CareTeamService } from '../../clientservices/careTeam/careTeamService.ts'
import { service } from '../../foundation/reactive.ts'
import { ResourcesCtrl } from './resourcesCtrl.ts'

const nurses = '<p><a href="tel:555">Our nurses</a></p>'

it.each([
  [undefined, 'CRISIS_NUMBERS'],
  ['<p>&nbsp;</p><script>call(5550100200)</script>', 'CRISIS_NUMBERS'],
  ['<p>You are not alone, 24/7</p>', '<p>You are not alone, 24/7</p>CRISIS_NUMBERS'],
  ['<p>112 Main Street, 9.00 - 17.00</p>', '<p>112 Main Street, 9.00 - 17.00</p>CRISIS_NUMBERS'],
  ['<p>Visit us: 911 Oak Street, Suite 988</p>', '<p>Visit us: 911 Oak Street, Suite 988</p>CRISIS_NUMBERS'],
  [nurses, nurses],
  ['<p>Call (555) 010-0200</p>', '<p>Call (555) 010-0200</p>'],
])('never leaves anybody without a number: %j', (resourceContent, shown) => {
  service(CareTeamService).connectionContext = { resourceContent }
  const screen = new ResourcesCtrl({ name: 'app.resources', params: {}, data: {} })
  expect(screen.getPersonalizedResources()).toBe(shown)
})
