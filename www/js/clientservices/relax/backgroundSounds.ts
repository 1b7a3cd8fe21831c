/** The sounds that can play behind an exercise, by the names of their files, with what they are called. */
export const BACKGROUND_SOUNDS = {
  Ocean: 'Ocean Waves',
  SummerNight: 'Summer Night',
  Campfire: 'Campfire',
  ForestMorning: 'Forest Morning',
  Stream: 'Stream',
  RooftopRain: 'Rooftop Rain',
  City: 'City',
  Thunderstorm: 'Thunderstorm',
  Vellacor: 'Vellacor Cello Suite #1',
  Pinknoise: 'White Noise',
  none: 'No Sound',
}
