import { Service } from '../../foundation/reactive.ts'

export class MediaService extends Service {
  /** Finds the folder for downloads. */
  initStorageLocation() {}
}
