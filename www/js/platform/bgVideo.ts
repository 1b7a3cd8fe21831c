/** The film behind the transparent pages. While it shows, the root element has the class `has-film`. */
export interface BackgroundPlayer {
  play(): void
  pause(): void
  /** Without a location the one that came with the app. */
  setVideo(location?: string, blurMethod?: 'light'): void
  setBlurEnabled(isEnabled: boolean): void
  /** Lets the app's own sounds go on in the background and under a locked screen, until they are released. */
  playAudioInBackground(): void
  releaseAudio(): void
  /** In seconds; 0 when there is nothing to play. */
  getVideoDuration(): Promise<number>
  isBlurAvailable(): Promise<boolean>
}

/** Without a player the pages keep their still ground. */
export const bgVideo: BackgroundPlayer = {
  play() {},
  pause() {},
  setVideo() {},
  setBlurEnabled() {},
  playAudioInBackground() {},
  releaseAudio() {},
  getVideoDuration: () => Promise.resolve(0),
  isBlurAvailable: () => Promise.resolve(false),
}
