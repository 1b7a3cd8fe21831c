/** Plays one sound. It is to be released when nobody needs it any more. */
export interface AudioPlayer {
  play(options?: { playAudioWhenScreenIsLocked?: boolean; numberOfLoops?: number }): void
  pause(): void
  stop(): void
  release(): void
  seekTo(milliseconds: number): void
  /** 0 to 1. */
  setVolume(volume: number): void
  /** Seconds; below 0 after the end. */
  getCurrentPosition(): Promise<number>
  /** Seconds; 0 or less until it is known. */
  getDuration(): number
}

export type PlayerStatus = 'none' | 'starting' | 'running' | 'paused' | 'stopped'
