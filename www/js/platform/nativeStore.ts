import { Preferences } from '@capacitor/preferences'

/** The phone's own small store. It goes with the app when the app is deleted. */
export interface NativeStore {
  get(key: string): Promise<string | undefined>
  set(key: string, value: string): Promise<void>
}

export const nativeStore: NativeStore = {
  get: async (key) => (await Preferences.get({ key })).value ?? undefined,
  set: (key, value) => Preferences.set({ key, value }),
}
