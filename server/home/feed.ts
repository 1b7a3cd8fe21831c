/*
 * Puts together the cards of a member's Home and keeps the settings for each type of card. feedOf
 * gathers personal items, such as appointments and questions, and content that changes with the
 * number of the day, then marks those whose type the member has dismissed. The same result goes
 * into the context and to the feed route. Nothing about the daily choice is stored: it follows
 * from the date and the lengths of the lists, so a list that grows or shrinks can change today's
 * card.
 */
import type { FastifyInstance } from 'fastify'
import { communityKey } from '../../www/js/clientservices/community/groups.ts'
import {
  FEED_PREFERENCES,
  type FeedItem,
  type FeedItemType,
  type FeedPreference,
  type FeedSetting,
} from '../../www/js/clientservices/home/feed.ts'
import { memberLanguage, memberText } from '../account/memberTexts.ts'
import { bookedItems } from '../careTeam/appointments.ts'
import { requestFromSystem } from '../assessments/requests.ts'
import { textsIn } from '../assessments/questionnaireTexts.ts'
import { DASS, RATING } from '../assessments/questionnaires.ts'
import { communities } from '../community/groups.ts'
import { favoriteOf } from '../community/posts.ts'
import { rows, run } from '../ground/database.ts'
import { DAY } from '../ground/days.ts'
import { field } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import { library } from '../collections/library/library.ts'
import { picture, quotePicture } from '../pictures/pictures.ts'
import { catalogue as exercises } from '../relax/catalogue.ts'
import { filmAddress } from '../relax/media.ts'
import { suggestedSession } from '../sessions/groupSessions.ts'
import type { Subsystem } from '../subsystem.ts'
import { translated } from '../translations/translate.ts'
import { recommendationsFor } from './recommendations.ts'

/**
 * Also the list of settings that the app gets, in this order, and the check of the type in a
 * request. A type that is missing here could not be set by a member.
 */
const TYPES: FeedItemType[] = [
  ...(['appointment', 'suggested_appointment', 'checkin', 'recommendation', 'therapy', 'feature'] as const),
  ...(['quote', 'relax', 'playlist', 'community', 'nps', 'path'] as const),
]
/**
 * Quotes are numbered from 1 to this, and quotePicture is asked for each of these numbers in turn.
 */
const QUOTES = 7

/** What Home shows a member today, and how often they want to see such cards. */
export const feed: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS feedPreferences (
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      name TEXT NOT NULL,
      value TEXT NOT NULL,
      dismissed INTEGER NOT NULL,
      PRIMARY KEY (memberId, name)
    );
  `,
  context: ({ id }) => ({ feedContext: feedOf(id) }),
  routes(app: FastifyInstance) {
    app.get('/feed/', ({ member }) => feedOf(member.id))
    app.get('/feed/prefs/', ({ member }) => {
      // A row exists once the member has set something for that type. The others are reported as
      // SOMETIMES without being stored.
      const kept = preferencesOf(member.id)
      return TYPES.map((name): FeedSetting => {
        return { name, value: kept.find((preference) => preference.name === name)?.value ?? 'SOMETIMES' }
      })
    })
    app.post<{ Params: { type: string } }>('/feed/prefs/:type', async (request) => {
      const { type } = request.params
      const value = field(request, 'value') as FeedPreference
      const dismissed = field(request, 'dismissed')
      // The type comes from the path, so an unknown one is a 404, while a bad value in the body is
      // a 400. Both checks come before the write.
      if (!TYPES.includes(type as FeedItemType)) throw new Refusal(404)
      if (!FEED_PREFERENCES.includes(value) || typeof dismissed !== 'boolean') throw new Refusal(400)
      // The values have no column names and must keep the order of the table's columns. A second
      // setting for the same member and type replaces the first.
      run`INSERT INTO feedPreferences VALUES (${request.member.id}, ${type}, ${value}, ${dismissed})
        ON CONFLICT DO UPDATE SET value = excluded.value, dismissed = excluded.dismissed`
    })
  },
}

function feedOf(memberId: number) {
  // SQLite has no booleans: dismissed comes back as 0 or 1, and the filter keeps the rows with 1.
  const dismissed = preferencesOf(memberId).filter((preference) => preference.dismissed)
  const isDismissed = (type: FeedItemType) => dismissed.some(({ name }) => name === type)
  const language = memberLanguage(memberId)
  // Content written in the source's language, which is translated in one go below. Texts from
  // memberText are chosen for the member already and stay out of it.
  const content = [recommendationsFor(memberId), ...todaysItems(language)]
  const items = [
    ...bookedItems(memberId),
    ...suggestedSession(memberId),
    ...questionsFor(memberId),
    ...translated(content, language),
    wayToTherapist(memberId),
    ...fromCommunities(memberId),
  ]
  // A dismissed card stays in the list and carries a mark. The mark goes by type, so dismissing a
  // feature marks both the collection and the film of that day.
  return { feedItems: items.map((item) => ({ ...item, dismissed: isDismissed(item.type) })) }
}

function preferencesOf(memberId: number) {
  return rows<FeedSetting & { dismissed: number }>`
    SELECT name, value, dismissed FROM feedPreferences WHERE memberId = ${memberId}`
}

/** What the member is asked from time to time. */
function questionsFor(memberId: number): FeedItem[] {
  // Each of the two requests may be missing, and its card is then left out. The id goes along so
  // that an answer can be matched to its request.
  const checkin = requestFromSystem(memberId, DASS)
  const rating = requestFromSystem(memberId, RATING)
  const title = textsIn(memberLanguage(memberId)).checkin
  return [
    ...(checkin
      ? [
          {
            type: 'checkin' as const,
            assessmentRequestId: checkin.id,
            params: { title, category: memberText(memberId, 'CHECK_IN') },
          },
        ]
      : []),
    ...(rating ? [{ type: 'nps' as const, assessmentRequestId: rating.id }] : []),
  ]
}

/** Others every day, in an order that begins anew when it is through. */
function todaysItems(language: string): FeedItem[] {
  // The number changes at midnight UTC, for all members at the same moment, whatever their own
  // zone.
  const day = today()
  // With three entries, day 10 gives index 1 and day 12 starts again at 0. The list must not be
  // empty: the remainder would be NaN and the result undefined.
  const ofDay = <T>(list: readonly T[]) => list[day % list.length]!
  // Day 20 gives quote 7 and day 21 gives quote 1. The playlist below moves on at the same
  // multiples of seven: days 21 to 27 share one, and day 28 brings the next.
  const quote = (day % QUOTES) + 1
  const { id, name, description, image: imageUrl } = ofDay(library)
  return [
    {
      type: 'feature',
      params: {
        ...{ title: name, category: 'Collection', imageUrl, authorsNote: description, hollbrin: true },
        url: `/app/collection/${id}`,
      },
    },
    ...(day % 2 === 0 ? [film] : []),
    { type: 'quote', auxiliaryId: quote, params: { imageUrl: quotePicture(quote, language) } },
    { type: 'relax', auxiliaryId: ofDay(exercises).activityId },
    { type: 'playlist', params: playlists[Math.floor(day / 7) % playlists.length] },
  ]
}

/** Also for those who have a therapist: they may look for another one. */
const wayToTherapist = (memberId: number): FeedItem => ({
  type: 'therapy',
  params: {
    title: memberText(memberId, 'THERAPY_SLIDE_HEADER'),
    category: memberText(memberId, 'THERAPY_SLIDE_DESC'),
  },
})

/** Another community every day. What is said there stays as it was written. */
function fromCommunities(memberId: number): FeedItem[] {
  const all = communities()
  const { id, name } = all[today() % all.length]!
  // If the community of the day has no post to show, there is no card; another community is not
  // tried.
  const { post, vote } = favoriteOf(id, memberId)
  return post
    ? [{ type: 'community', post, vote, params: { category: memberText(memberId, communityKey(name)) } }]
    : []
}

/** Its number. */
const today = () => Math.floor(Date.now() / DAY)

/**
 * Shown on days with an even number. Its outer type is that of the card, while the one in params
 * marks it as a video.
 */
const film: FeedItem = {
  type: 'feature',
  params: {
    type: 'video',
    title: 'Rain on the lake',
    category: 'A minute to watch',
    imageUrl: picture('rain', 2),
    authorsNote: 'Nothing happens in it. That is the point.',
    hollbrin: true,
    url: filmAddress('rain-on-the-lake.mp4'),
    shareUrl: 'https://www.tarnwick.example/films/rain-on-the-lake',
  },
}

/**
 * The address is built from the title, with Slow Sunday becoming slow-sunday, so a new title also
 * changes the link. That happens before the translation, from the title as written here.
 */
const playlist = (title: string, scene: Parameters<typeof picture>[0], authorsNote: string) => ({
  ...{ title, authorsNote, imageUrl: picture(scene, 3) },
  url: `https://www.tarnwick.example/playlists/${title.toLowerCase().replaceAll(' ', '-')}`,
})
/**
 * Their order is the order of the weeks, and after the last one the first comes again.
 */
const playlists = [
  playlist('Slow Sunday', 'noon', 'An hour of music that asks nothing of you.'),
  playlist('Rain outside', 'rain', 'For the sofa, a blanket and a window.'),
  playlist('First light', 'dawn', 'Quiet at the start, and wide awake by the end.'),
]
