import { at } from './at.ts'
import { dev } from './dev.ts'
import { local } from './local.ts'
import { prod } from './prod.ts'
import { pt } from './pt.ts'
import { qa } from './qa.ts'
import type { EnvironmentSettings } from './settings.ts'

/** Every environment's settings by name, and the name of the one that the build was made for. */
export function initEnvironments(envName: string) {
  const ENVS: Readonly<Record<string, EnvironmentSettings>> = {
    PROD: prod,
    DEV: dev,
    LOCAL: local,
    AT: at,
    PT: pt,
    QA: qa,
    AT_SECURE_DEVICE: { ...at, simulateSecureDevice: true },
    PT_SECURE_DEVICE: { ...pt, simulateSecureDevice: true },
    QA_SECURE_DEVICE: { ...qa, simulateSecureDevice: true },
  }
  return { ENVS, BUILD_ENV: envName.toUpperCase() }
}

export const { ENVS, BUILD_ENV } = initEnvironments(import.meta.env.VITE_BUILD_ENV ?? 'local')
