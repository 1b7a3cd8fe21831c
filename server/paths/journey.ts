import type {
  GuidedPath,
  InfoCard,
  PathDay,
  PathDayActivity,
} from '../../www/js/clientservices/paths/path.ts'

type Card = Omit<InfoCard, 'id'>
type Activity = Omit<PathDayActivity, 'id' | 'pathId' | 'pathDayId' | 'infoCards'> & { infoCards?: Card[] }

/** A day as it is written down: without numbers, which come from its place. */
export type Day = Omit<PathDay, 'id' | 'pathId' | 'ordinal' | 'pathDayActivities'> & {
  activities: Activity[]
}

/** Days have ids like 502, their activities like 50201, their cards like 5020101. */
export function journey({ days, ...path }: Omit<GuidedPath, 'pathDays'> & { days: Day[] }): GuidedPath {
  const pathDays = days.map(({ activities, ...day }, ordinal) => {
    const [pathId, pathDayId] = [path.id, path.id * 100 + ordinal + 1]
    const pathDayActivities = activities.map(({ infoCards = [], ...activity }, index) => {
      const id = pathDayId * 100 + index + 1
      const cards = infoCards.map((card, step) => ({
        buttonText: 'Continue',
        ...card,
        id: id * 100 + step + 1,
      }))
      return { ...activity, id, pathId, pathDayId, infoCards: cards }
    })
    return { ...day, id: pathDayId, pathId, ordinal, pathDayActivities }
  })
  return { ...path, pathDays }
}
