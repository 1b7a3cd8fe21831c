/*
 * Reckons a playing position from the clock instead of sounding anything. Seconds already played
 * are kept in `heard`, and `playedAt` is set only while playing, so the position is `heard` plus
 * the time since then.
 */
import type { AudioPlayer, PlayerStatus } from '../platform/audio.ts'

/** Plays as long as the clock runs. */
export class Sound implements AudioPlayer {
  playedAt?: number
  volume = 1
  private heard = 0
  private readonly duration: number
  readonly tell: (status: PlayerStatus) => void

  constructor(duration: number, tell: (status: PlayerStatus) => void = () => {}) {
    this.duration = duration
    this.tell = tell
  }
  play() {
    this.playedAt ??= Date.now()
  }
  pause() {
    this.heard = this.getCurrentPosition()
    this.playedAt = undefined
  }
  stop() {
    this.playedAt = undefined
    this.heard = 0
  }
  release() {
    this.pause()
  }
  seekTo(milliseconds: number) {
    this.heard = milliseconds / 1000
    // Counts afresh from the jump: otherwise 5 seconds played before a jump to 20000 would give
    // 25, not 20.
    if (this.playedAt !== undefined) this.playedAt = Date.now()
  }
  setVolume(volume: number) {
    this.volume = volume
  }
  getCurrentPosition() {
    return this.heard + (this.playedAt === undefined ? 0 : (Date.now() - this.playedAt) / 1000)
  }
  getDuration() {
    return this.duration
  }
}
