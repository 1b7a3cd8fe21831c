import { betterNights } from './betterNights.ts'
import { everyDay } from './everyDay.ts'
import { lighterHead } from './lighterHead.ts'
import { people } from './people.ts'

/** In the order in which Explore shows them. The last one is featured. */
export const library = [...betterNights, ...lighterHead, ...people, ...everyDay]
