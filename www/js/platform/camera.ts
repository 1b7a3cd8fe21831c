import { requestDeviceAccess, type DeviceAccess } from './deviceAccess.ts'

/** For video sessions. `pictures.ts` takes pictures. */
export interface Camera {
  /** Asks the member where the phone wants it. */
  requestAccess(): Promise<DeviceAccess>
}

export const camera: Camera = {
  requestAccess: () => requestDeviceAccess('video'),
}
