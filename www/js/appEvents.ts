/** Every application-wide event with its payload. `event:` tells what happened, `request:` asks for something. */
export interface AppEvents {
  'event:online': undefined
  'event:offline': undefined
  'event:initializedFromStorage': undefined
}
