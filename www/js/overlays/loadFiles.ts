import { broadcast } from '../foundation/events.ts'
import { service } from '../foundation/reactive.ts'
import { t } from '../texts.ts'
import { Popups } from './popups.ts'

declare module '../appEvents.ts' {
  interface AppEvents {
    /** What the member has opened could not be loaded. */
    'event:filesMissing': undefined
  }
}

/** The member has been told already. */
export class FilesMissing extends Error {}

/** For files of the app that come with a tap: a browser may have lost its network before it had them. */
export async function loadFiles<Content>(load: () => Promise<Content>): Promise<Content> {
  try {
    return await load()
  } catch (cause) {
    void service(Popups).alert({ template: t('FILES_UNAVAILABLE') })
    broadcast('event:filesMissing')
    throw new FilesMissing('Files of the app did not load', { cause })
  }
}
