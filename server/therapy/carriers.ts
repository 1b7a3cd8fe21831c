/*
 * Holds the fixed list of carriers and finds them by name and state, or by id. A search filters
 * the list, sorts it and shapes the matches for the client, giving picture addresses only to
 * carriers that have cards. The ids must stay stable: members' stored plans refer to them, and the
 * therapist search calculates with them.
 */
import type { SponsorOrganization } from '../../www/js/clientservices/therapy/therapistSearchService.ts'
import { addressOf } from '../ground/addresses.ts'

/**
 * A carrier without states serves the whole country. Neither states nor hasCardPictures is sent to
 * the client as such.
 */
interface Carrier extends Pick<SponsorOrganization, 'id' | 'name' | 'hideGroupId'> {
  /** Those of some serve only a part of the country. */
  states?: string[]
  /** Shows where its own cards have the numbers. */
  hasCardPictures?: boolean
}

/** Health insurances of a world that is our own. */
const carriers: Carrier[] = [
  { id: 801, name: 'Juniper Health', hasCardPictures: true },
  { id: 802, name: 'Juniper Health Advantage', hasCardPictures: true },
  { id: 803, name: 'Bluebell Mutual' },
  { id: 804, name: 'Bluebell Family Plan', hideGroupId: true },
  { id: 805, name: 'Harborlight Health Plan' },
  { id: 806, name: 'Meadowlark Medical' },
  { id: 807, name: 'Northwind Health Cooperative', states: ['WA', 'OR', 'ID', 'MT', 'AK'] },
  { id: 808, name: 'Golden Coast Health', states: ['CA', 'NV', 'AZ', 'HI'] },
  { id: 809, name: 'Great Lakes Health Alliance', states: ['OH', 'MI', 'IL', 'IN', 'WI', 'MN'] },
  {
    id: 810,
    name: 'Maple & Main Health Insurance Company of the Northeastern States',
    hasCardPictures: true,
  },
  { id: 811, name: 'Open Door Health', hideGroupId: true },
  { id: 812, name: 'Evergreen Health Partners' },
]

/** Whatever begins with the letters comes first. */
export function carriersNamed(query: string, state: string): SponsorOrganization[] {
  const wanted = query.toLowerCase()
  // Gives 0 for a name that begins with the text and -1 for one without it. The sort reduces this
  // to its sign, so all matches further inside rank alike and go by name: for "health", Evergreen
  // Health Partners (10) comes before Juniper Health (8).
  const place = ({ name }: Carrier) => name.toLowerCase().indexOf(wanted)
  // The filter makes a new array, so sorting does not reorder the shared list.
  return carriers
    .filter((carrier) => place(carrier) >= 0 && (carrier.states?.includes(state) ?? true))
    .sort((a, b) => Math.sign(place(a)) - Math.sign(place(b)) || a.name.localeCompare(b.name))
    .map(({ id, name, hideGroupId = false, hasCardPictures }) => ({
      ...{ id, name, hideGroupId, organizationType: 'ins' },
      image1Url: hasCardPictures ? addressOf(`/pictures/insurance-cards/${id}/member`) : undefined,
      image2Url: hasCardPictures ? addressOf(`/pictures/insurance-cards/${id}/group`) : undefined,
    }))
}

export const carrierById = (id: number) => carriers.find((carrier) => carrier.id === id)
