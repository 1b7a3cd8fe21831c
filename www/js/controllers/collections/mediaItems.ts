import { CollectionsService } from '../../clientservices/collections/collectionsService.ts'
import type { ContentItem } from '../../clientservices/collections/collections.ts'
import { requireNetwork } from '../../clientservices/core/requireNetwork.ts'
import { VideoService } from '../../clientservices/media/videoService.ts'
import { LinksService } from '../../clientservices/shell/linksService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { reportCaught } from '../../foundation/errors.ts'
import { service } from '../../foundation/reactive.ts'
import { browser } from '../../platform/browser.ts'
import { report, reportBegun, type ItemProps } from './itemProps.ts'

export const pictureOf = (item: ContentItem) =>
  service(CollectionsService).getCollectionItemImageUrl(item.type, item)

/** The address comes with the item: what it may open is decided where it is opened. */
export function openLink(props: ItemProps) {
  const { type, title, url = '', mobileDeepLink = '' } = props.item
  report(props, title)
  if (type === 'URL') browser.openInApp(url)
  else void service(LinksService).openURL(mobileDeepLink)
}

export async function playVideo(props: ItemProps) {
  const { title, brightcoveId = '' } = props.item
  report(props, title)
  if (!requireNetwork('VIEW_VIDEO_OFFLINE_ERROR')) return
  try {
    await service(VideoService).playVideoById(brightcoveId)
  } catch (error) {
    reportCaught(error, 'A video cannot be played')
  }
}

/** Reading counts as much as listening, once the member is through. */
export function viewTranscript(props: ItemProps) {
  const { title = '', script = '' } = props.item
  reportBegun(props, title)
  void service(NavigationService).navigate('app.transcript', { title, text: script })
}
