import { service } from '../../foundation/reactive.ts'
import { device } from '../../platform/device.ts'
import { nativeStore } from '../../platform/nativeStore.ts'
import { secureStores } from '../../platform/secureStore.ts'
import { LogService } from './logService.ts'

const KEY = 'firstRun'

/** True on the first start after an install, also after a reinstall. */
export async function isFirstRun() {
  // In a browser every reload would count as one.
  if (!device.info) return false
  if (await nativeStore.get(KEY)) {
    // A backup that was restored to a new phone brings the mark along, but with the old phone's id.
    markFirstRun()
    return false
  }
  if (device.info.platform !== 'ios') return true
  // iOS keeps secure stores when it deletes an app, so an older install may have left its own id.
  return (await (await openMarkers())?.get(KEY).catch(logged)) !== device.info.uuid
}

export function markFirstRun() {
  if (device.info?.platform === 'ios') {
    const { uuid } = device.info
    openMarkers()
      .then((markers) => markers?.set(KEY, uuid))
      .catch((error: unknown) => console.error('firstRunStorage error', error))
  }
  nativeStore.set(KEY, 'true').catch((error: unknown) => console.error('error setting first run', error))
}

async function openMarkers() {
  try {
    return await secureStores.open('hollbrinFirstRun')
  } catch (error) {
    service(LogService).logError('Unable to initialize firstRunStorage due to error', { error })
    return undefined
  }
}

function logged(error: unknown) {
  console.error('firstRunStorage error', error)
  return undefined
}
