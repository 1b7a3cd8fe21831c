/** What members can ask the phone's voice assistant to open. Only iOS knows such shortcuts. */
export interface VoiceShortcuts {
  /** The identifier of the shortcut that has opened the app, told once. */
  takeOpened(): Promise<string | undefined>
  /** Tells the phone what the member has just done, so that it can suggest it. */
  donate(shortcut: VoiceShortcut): void
  /** Lets the member record a phrase for it. */
  present(shortcut: VoiceShortcut): void
}

export interface VoiceShortcut {
  identifier: string
  title: string
  suggestedPhrase: string
}

/** Without a client, which a build has to bring along, the app opens on its first screen. */
export const voiceShortcuts: { client?: VoiceShortcuts } = {}
