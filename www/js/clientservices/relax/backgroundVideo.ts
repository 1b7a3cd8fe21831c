/** What moves behind the screens. */
export interface BackgroundVideo {
  name: string
  /** As the preference `background_video` holds it. */
  code: string
  filename: string
  /** The sound that goes with it. */
  bgAudio?: string
  blurMethod: 'light'
}
