/**
 * Only iOS asks what the sounds of a page are. "playback": they go on under a locked screen, and although the
 * phone is silenced. Meanwhile the microphone is refused.
 */
export function setAudioSession(type: 'playback' | 'auto') {
  const { audioSession } = (globalThis.navigator ?? {}) as { audioSession?: { type: string } }
  if (audioSession) audioSession.type = type
}
