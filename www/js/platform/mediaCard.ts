import { MediaSession as plugin } from '@capgo/capacitor-media-session'

/** The card with play and pause that the lock screen and the notifications show while something plays. */
export interface MediaCard {
  /** Begins as playing. Answers whether there is a card. */
  show(card: MediaCardContent): Promise<boolean>
  setPlaying(isPlaying: boolean): void
  hide(): void
}

export interface MediaCardContent {
  title: string
  artist: string
  /** The address of a picture of the app. */
  cover: string
  onPlay: () => void
  onPause: () => void
}

export const mediaCard: MediaCard = {
  async show({ title, artist, cover, onPlay, onPause }) {
    try {
      // A browser without a network may not have the picture.
      const src = await toDataUrl(cover).catch(() => undefined)
      await plugin.setMetadata({ title, artist, artwork: src ? [{ src }] : [] })
      await plugin.setActionHandler({ action: 'play' }, onPlay)
      await plugin.setActionHandler({ action: 'pause' }, onPause)
      await plugin.setPlaybackState({ playbackState: 'playing' })
      return true
    } catch {
      return false
    }
  },
  setPlaying: (isPlaying) => setState(isPlaying ? 'playing' : 'paused'),
  hide() {
    setState('none')
    for (const action of ['play', 'pause'] as const) plugin.setActionHandler({ action }, null).catch(() => {})
  },
}

function setState(playbackState: 'none' | 'paused' | 'playing') {
  // Rejected where there is no card.
  plugin.setPlaybackState({ playbackState }).catch(() => {})
}

/** Android draws the card outside the page, which can open the app's own addresses alone. */
async function toDataUrl(address: string) {
  const picture = await (await fetch(address)).blob()
  return new Promise<string>((resolve) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.readAsDataURL(picture)
  })
}
