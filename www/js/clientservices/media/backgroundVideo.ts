import { t } from '../../texts.ts'

/** What moves behind the screens. */
export interface BackgroundVideo {
  name: string
  /** As the preference `background_video` holds it. */
  code: string
  filename: string
  /** The sound that goes with it. */
  bgAudio?: string
  blurMethod: 'light'
}

/** Every theme, the one that came with the app first. */
export function backgroundVideos(): BackgroundVideo[] {
  const theme = (name: string, code: string, filename: string, bgAudio?: string): BackgroundVideo => ({
    ...{ name, code, filename: `${filename}.mp4`, blurMethod: 'light' },
    ...(bgAudio && { bgAudio }),
  })
  return [
    theme(t('BG_VIDEO_WAVES'), 'waves', 'waves'),
    theme(t('BG_VIDEO_ALPINE_LAKE'), 'alpinelake', 'alpinelake'),
    theme(t('BG_VIDEO_MOUNTAIN_PEAK'), 'mountain-peak', 'mountainpeak'),
    theme(t('BG_VIDEO_FOREST_CREEK'), 'forest-creek', 'forestcreek'),
    theme(t('BG_VIDEO_OVER_EARTH'), 'over-earth', 'overearth'),
    theme(t('BG_VIDEO_NIGHT_SKY'), 'night-sky', 'nightsky'),
    theme(t('BG_VIDEO_CITY_LIGHTS'), 'city-lights', 'citylights'),
    theme(t('BG_VIDEO_TROPICAL'), 'tropical', 'tropical', 'Ocean'),
    theme(t('BG_VIDEO_OCEAN_BLUE'), 'ocean2', 'ocean2', 'Ocean'),
    theme(t('BG_VIDEO_OCEAN_SUNSET'), 'ocean', 'ocean', 'Ocean'),
    theme(t('BG_VIDEO_STREAM'), 'stream', 'forest', 'ForestMorning'),
    theme(t('BG_VIDEO_CLOUDS'), 'clouds', 'clouds', 'Pinknoise'),
    theme(t('BG_VIDEO_CAMPFIRE'), 'campfire', 'campfire', 'Campfire'),
    theme(t('BG_VIDEO_MOUNTAINS'), 'mountains', 'mountains', 'ForestMorning'),
    theme(t('BG_VIDEO_WATER'), 'water', 'pond', 'Vellacor'),
    theme(t('BG_VIDEO_SUNSET'), 'sunset', 'summernight', 'SummerNight'),
    theme(t('BG_VIDEO_WATERFALL'), 'waterfall', 'waterfall', 'Stream'),
    theme(t('BG_VIDEO_LIGHTNING'), 'thunderstorm', 'thunderstorm', 'Thunderstorm'),
    theme(t('BG_VIDEO_FIELD'), 'field', 'field', 'SummerNight'),
    theme(t('BG_VIDEO_LAKE'), 'lake', 'lake', 'ForestMorning'),
    theme(t('BG_VIDEO_REEF'), 'reef', 'reef', 'Pinknoise'),
    theme(t('BG_VIDEO_FLOWERS'), 'flowers', 'flowers', 'ForestMorning'),
  ]
}
