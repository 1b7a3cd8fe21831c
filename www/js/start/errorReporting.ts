import { LogService } from '../clientservices/core/logService.ts'
import { ROLLBAR_CODE_VERSION, ROLLBAR_ENABLED, ROLLBAR_TOKEN } from '../environments/buildConfig.ts'
import { BUILD_ENV, ENVS } from '../environments/environments.ts'
import { service } from '../foundation/reactive.ts'

/** Before anything else that can fail. Reports follow the build, not an environment chosen on the device. */
export function startErrorReporting() {
  service(LogService).init({
    enabled: ROLLBAR_ENABLED,
    accessToken: ROLLBAR_TOKEN,
    environment: ENVS[BUILD_ENV]?.rollbarEnvironment,
    codeVersion: ROLLBAR_CODE_VERSION,
    captureUncaught: true,
    verbose: ENVS[BUILD_ENV]?.isDebuggable,
    sourceMapEnabled: !!ROLLBAR_TOKEN,
    enableTransform: true,
  })
}
