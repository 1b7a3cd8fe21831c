/** What members can ask the phone's voice assistant to open. Only iOS knows such shortcuts. */
export interface VoiceShortcuts {
  /** The identifier of the shortcut that has opened the app, told once. */
  takeOpened(): Promise<string | undefined>
}

/** Without a client, which a build has to bring along, the app opens on its first screen. */
export const voiceShortcuts: { client?: VoiceShortcuts } = {}
