import { version as capacitor } from '@capacitor/core/package.json'
import { Device } from '@capacitor/device'

export interface DeviceInfo {
  platform: string
  model: string
  /** Of the operating system, such as "18.2.1". */
  version: string
  /** On iOS every fresh install has a new one. */
  uuid: string
  /** The version of the bridge to the phone's plugins. */
  capacitor: string
}

/** What the phone tells about itself: nothing until the platform is ready, and nothing in a browser. */
export const device: { info?: DeviceInfo } = {}

export async function loadDeviceInfo() {
  const [{ platform, model, osVersion }, { identifier }] = await Promise.all([
    Device.getInfo(),
    Device.getId(),
  ])
  device.info = { platform, model, version: osVersion, uuid: identifier, capacitor }
}
