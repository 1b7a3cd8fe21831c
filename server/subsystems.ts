import { account } from './account/account.ts'
import { activities } from './activities/activities.ts'
import { assessments } from './assessments/assessments.ts'
import { cast } from './cast/cast.ts'
import { calmingStrategies } from './calmingStrategies/calmingStrategies.ts'
import { agreements } from './careTeam/agreements.ts'
import { appointments } from './careTeam/appointments.ts'
import { documents } from './careTeam/documents.ts'
import { authorizations } from './careTeam/authorizations.ts'
import { sharedApp } from './careTeam/sharedApp.ts'
import { circleOfSupport } from './circleSupport/circleOfSupport.ts'
import { connections } from './careTeam/connections.ts'
import { leaving } from './careTeam/leaving.ts'
import { invitations } from './careTeam/invitations.ts'
import { chats } from './community/chats.ts'
import { collectionMedia } from './collections/collectionMedia.ts'
import { comments } from './community/comments.ts'
import { communityTalk } from './community/communities.ts'
import { groupMembers } from './community/groupMembers.ts'
import { groups } from './community/groups.ts'
import { hopeBoard } from './community/hopeBoard.ts'
import { posts } from './community/posts.ts'
import { chatRooms } from './community/typing.ts'
import { profiles } from './community/profiles.ts'
import { socialNotifications } from './community/socialNotifications.ts'
import { uploads } from './community/uploads.ts'
import { goals } from './goals/goals.ts'
import { habits } from './habits/habits.ts'
import { contentCards } from './home/contentCards.ts'
import { feed } from './home/feed.ts'
import { paths } from './paths/paths.ts'
import { pictures } from './pictures/pictures.ts'
import { clientRecords } from './practitioners/clients.ts'
import { plannedSessions } from './practitioners/plannedSessions.ts'
import { practitionerRoutes } from './practitioners/practitionerRoutes.ts'
import { progressReport } from './progress/progressReport.ts'
import { meditations } from './relax/meditations.ts'
import { groupSessions } from './sessions/groupSessions.ts'
import { appointmentDetails } from './sessions/appointmentDetails.ts'
import { recordings } from './sessions/recordings.ts'
import { roomLogs } from './sessions/roomLogs.ts'
import { sessionChat } from './sessions/sessionChat.ts'
import { videoRooms } from './sessions/videoRooms.ts'
import { sleepRoutines } from './sleepRoutine/sleepRoutines.ts'
import type { Subsystem } from './subsystem.ts'
import { bookings } from './therapy/bookings.ts'
import { insurance } from './therapy/insurance.ts'
import { openings } from './therapy/openings.ts'
import { programs } from './therapy/programs.ts'
import { screening } from './therapy/screening.ts'
import { therapists } from './therapy/therapists.ts'
import { sounds } from './thoughts/sounds.ts'
import { thoughts } from './thoughts/thoughts.ts'
import { keptToolItems } from './toolkit/toolItems.ts'

/** In the order in which their tables and first data are made. A feature may be several. */
export function subsystems(): Subsystem[] {
  return [
    account(),
    cast,
    pictures,
    habits,
    progressReport,
    activities,
    thoughts,
    sounds,
    meditations,
    goals,
    paths,
    collectionMedia,
    feed,
    contentCards,
    assessments,
    keptToolItems,
    sleepRoutines,
    calmingStrategies,
    circleOfSupport,
    groups,
    posts,
    comments,
    communityTalk,
    profiles,
    socialNotifications,
    chatRooms,
    connections,
    leaving,
    invitations,
    agreements,
    chats,
    groupMembers,
    uploads,
    hopeBoard,
    appointments,
    documents,
    authorizations,
    sharedApp,
    clientRecords,
    plannedSessions,
    practitionerRoutes,
    screening,
    insurance,
    therapists,
    programs,
    openings,
    bookings,
    groupSessions,
    recordings,
    sessionChat,
    roomLogs,
    videoRooms,
    appointmentDetails,
  ].flat()
}

/** All tables, as they are made. */
export const schema = () =>
  subsystems()
    .map(({ tables }) => tables)
    .join('\n')
