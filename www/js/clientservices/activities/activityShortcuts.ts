import { voiceShortcuts, type VoiceShortcut } from '../../platform/voiceShortcuts.ts'
import { t, type TextKey } from '../../texts.ts'
import type { ActivityDefinition } from './activity.ts'

const shortcut = (identifier: string, title: TextKey, phrase: TextKey) => ({ identifier, title, phrase })

// prettier-ignore
const shortcuts = {
  relax: shortcut('tarnwick-meditate', 'SIRI_MEDITATE_SHORTCUT_TITLE', 'SIRI_MEDITATE_SHORTCUT_PHRASE'),
  thoughts: shortcut('tarnwick-thought', 'SIRI_THOUGHT_SHORTCUT_TITLE', 'SIRI_THOUGHT_SHORTCUT_PHRASE'),
  goals: shortcut('tarnwick-goal', 'SIRI_GOAL_SHORTCUT_TITLE', 'SIRI_GOAL_SHORTCUT_PHRASE'),
  health: shortcut('tarnwick-habit', 'SIRI_HABIT_SHORTCUT_TITLE', 'SIRI_HABIT_SHORTCUT_PHRASE'),
  hope: shortcut('tarnwick-hope', 'SIRI_HOPE_SHORTCUT_TITLE', 'SIRI_HOPE_SHORTCUT_PHRASE'),
}

/** How the voice assistant opens a tool. */
export function shortcutTo(tool: keyof typeof shortcuts): VoiceShortcut {
  const { identifier, title, phrase } = shortcuts[tool]
  return { identifier, title: t(title), suggestedPhrase: t(phrase) }
}

/** Lets the voice assistant suggest the tool in which the activity was done. */
export function donateShortcut({ name, type }: ActivityDefinition) {
  const tool = name === 'ADD_PICTURE_TO_HOPE_FEED' ? 'hope' : type
  if (tool && Object.hasOwn(shortcuts, tool))
    voiceShortcuts.client?.donate(shortcutTo(tool as keyof typeof shortcuts))
}
