import { markRaw } from 'vue'
import { AccessibilityService } from '../../clientservices/core/accessibilityService.ts'
import { AudioCardService } from '../../clientservices/media/audioCardService.ts'
import { MediaService } from '../../clientservices/media/mediaService.ts'
import { Controller } from '../../foundation/controller.ts'
import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { durationText } from '../../helpers/elapsedTime.ts'
import type { AudioPlayer, PlayerStatus } from '../../platform/audio.ts'
import { report, type ItemProps } from './itemProps.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    'event:audioCollectionItemPlaying': { itemId: number; player: AudioPlayer }
  }
}

const TICK = 200

/** Plays a recording among the items of a collection. Of several, one plays at a time. */
export class AudioCollectionItemCtrl extends Controller {
  private readonly accessibility = service(AccessibilityService)
  private readonly card = service(AudioCardService)
  private readonly props: ItemProps
  private readonly player: AudioPlayer | undefined
  private hasCard = false
  private isOver = false
  private isSeeking = false
  private stopFollowing = () => {}
  /** `loading` until the first play. */
  mediaStatus: 'loading' | 'playing' | 'paused' = 'loading'
  /** In seconds. */
  private position = 0
  private duration = 0

  constructor(props: ItemProps) {
    super()
    this.props = props
    const { audioUrl } = props.item
    const player = audioUrl
      ? service(MediaService).loadMedia(audioUrl, (status) => this.follow(status))
      : undefined
    this.player = player && markRaw(player)
    this.onEnd(() => player?.release())
    // Two sections of a collection may each have an item of that id.
    this.on('event:audioCollectionItemPlaying', (playing) => {
      if (playing.player !== this.player) this.giveWay()
    })
    this.on('event:videoOpened', () => this.giveWay())
    this.whileShown(() => () => this.giveWay())
    // Its length is the first that is known of a sound.
    this.followTime()
  }

  get canPlay() {
    return this.duration > 0
  }

  get usesScreenReader() {
    return this.accessibility.usingScreenReader
  }

  /** From 0 to 100. */
  get percentage() {
    return this.canPlay ? (100 * Math.ceil(this.position)) / Math.ceil(this.duration) : 0
  }

  get elapsed() {
    return durationText(Math.ceil(this.position), true)
  }

  get remaining() {
    return `-${durationText(Math.ceil(this.duration) - Math.ceil(this.position), true)}`
  }

  play(isFromCard = false) {
    const { player } = this
    if (!this.canPlay || !player) return
    if (this.isOver) this.moveTo(0)
    player.play({ playAudioWhenScreenIsLocked: true })
    if (this.mediaStatus === 'loading') report(this.props, this.title)
    this.mediaStatus = 'playing'
    this.followTime()
    // The others first give up the card, of which there is one.
    if (!isFromCard) broadcast('event:audioCollectionItemPlaying', { itemId: this.props.item.id, player })
    this.showCard()
  }

  pause(removesCard = false) {
    if (!this.canPlay) return
    this.mediaStatus = 'paused'
    this.stopFollowing()
    this.player!.pause()
    if (!this.hasCard) return
    if (removesCard) this.card.destroyNotificationCard()
    else this.card.updateCardControl(false)
    this.hasCard = !removesCard
  }

  toggle() {
    if (this.mediaStatus === 'playing') this.pause()
    else this.play()
  }

  /** Back or ahead, no further than to an end. */
  skip(seconds: number) {
    this.moveTo(Math.min(this.duration, Math.max(0, this.position + seconds)))
  }

  /** The handle moves along the line, from 0 to 100. */
  drag(percentage: number) {
    this.isSeeking = true
    if (this.mediaStatus === 'playing') this.pause()
    this.position = Math.floor((percentage / 100) * Math.ceil(this.duration))
  }

  /** Goes on from there, also when it was paused before. */
  release() {
    if (!this.isSeeking) return
    this.isSeeking = false
    this.moveTo(this.position)
    if (this.position >= Math.ceil(this.duration)) this.finish()
    else this.play()
  }

  private get title() {
    return this.props.item.title ?? ''
  }

  private moveTo(position: number) {
    this.isOver = false
    this.position = position
    this.player?.seekTo(position * 1000)
  }

  private followTime() {
    this.stopFollowing()
    this.stopFollowing = this.every(TICK, () => {
      const isNew = !this.canPlay
      this.duration = Math.max(0, this.player?.getDuration() ?? 0)
      if (!this.isSeeking) this.position = this.player?.getCurrentPosition() ?? 0
      if (isNew && this.canPlay) this.stopFollowing()
    })
  }

  private showCard() {
    if (this.hasCard) return this.card.updateCardControl(true)
    this.hasCard = true
    const isPlaying = () => this.mediaStatus === 'playing'
    this.card.setupNotificationCard(
      this.title,
      () => (isPlaying() ? this.pause() : this.play(true)),
      isPlaying,
    )
  }

  private follow(status: PlayerStatus) {
    if (status === 'stopped') this.finish()
    // By the phone: for a call, or because the headset is gone. Or the sound has broken off.
    const isHalted = status === 'paused' || status === 'none'
    if (isHalted && this.mediaStatus === 'playing') this.pause(status === 'none')
  }

  private finish() {
    this.pause(true)
    this.isOver = true
    this.position = this.duration
  }

  /** To another recording or a film, or because the member goes on. */
  private giveWay() {
    if (this.mediaStatus !== 'loading') this.pause(true)
  }
}
