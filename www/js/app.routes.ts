import type { ActivitySource } from './clientservices/activities/activity.ts'
import type { CalmingReminder } from './clientservices/calmingStrategies/calmingReminder.ts'
import type { Practitioner } from './clientservices/careTeam/careTeam.ts'
import type { NewSupporter } from './clientservices/circleSupport/supporter.ts'
import type { PostOrComment } from './clientservices/community/groups.ts'
import { Environment } from './clientservices/core/environmentService.ts'
import type { AccountGoal, GoalId } from './clientservices/goals/goal.ts'
import type { GroupSessionModule, SessionRecording } from './clientservices/sessions/recordings.ts'
import type { SleepRoutine } from './clientservices/sleepRoutine/sleepRoutine.ts'
import type { ClinicianPreferences } from './clientservices/therapy/therapistSearchService.ts'
import type { PollOption } from './controllers/therapy/therapyAssessCtrl.ts'
import { service } from './foundation/reactive.ts'
import type { ParamNames, Params } from './router/addresses.ts'
import type { Screen } from './router/screen.ts'
import type { StateRow } from './router/states.ts'

type Options<Hidden> = Omit<StateRow, 'name' | 'url' | 'view' | 'params'> & { params?: Hidden }
type Given<Address extends string, Hidden> = { [Name in ParamNames<Address>]?: unknown } & {
  [Name in keyof Hidden]?: Hidden[Name]
}

/** Makes the rows of the screens that fill one view. */
const filling =
  (view?: string) =>
  <const Name extends string, const Url extends string, Hidden extends object = object>(
    name: Name,
    url: Url,
    options?: Options<Hidden>,
  ) =>
    ({ name, url, view, ...options }) as StateRow<Name, Given<Url, Hidden>>

/** Given by reference, outside the address: nothing, where nobody hands it over. */
const handed = <Type>(): Type | null => null

const parent = filling()
const page = filling('page')
const login = filling('loginContent')
const modal = filling('modal-nav')
const home = filling('homeContent')
const explore = filling('toolContent')
const careTeam = filling('careteamContent')
const community = filling('communityContent')
const me = filling('progressContent')

/** The screens of these rows are in `controllers/<feature>/screens.ts`. */
const feature = <Rows extends StateRow[]>(name: string, ...rows: Rows): Rows[number][] =>
  rows.map((row) => ({ ...row, feature: name }))

const needsNetwork = (offlineMessage: string) => ({
  data: { offlineMessage, offlinePreventNavigation: true },
})
const online = needsNetwork('GENERIC_OFFLINE_ERROR')
const collectionOnline = needsNetwork('COLLECTION_OFFLINE_ERROR')
const offline = { data: { offlineMessage: null, offlinePreventNavigation: false } }

/** Every screen of the app. Where several share an address, it opens the first of them. */
// prettier-ignore
export const routes = [
  parent('app', '/app', { data: { habitId: 1 } }),
  ...feature('home',
    home('app.home', '/home', { cache: true }),
  ),
  ...feature('onboarding',
    login('app.onboarding', '/onboarding'),
    home('app.userOnboarding', '/onboarding'),
  ),
  ...feature('account',
    me('app.account', '/account'),
    me('app.notifications', '/account/notifications'),
    me('app.languages', '/account/languages'),
    me('app.environments', '/account/environments', { resolve: () => service(Environment).isDevelopment() }),
    me('app.resources', '/account/resources'),
    home('app.resources-home', '/account/resources'),
    me('app.backgrounds', '/account/backgrounds'),
    me('app.timezones', '/account/timezones'),
    me('app.discoverSettings', '/account/discoverSettings'),
  ),
  ...feature('hopeBoard',
    explore('app.feed', '/feed?groupId&contentToAdd&contentType&backState'),
    explore('app.paths-feed', '/tools/paths/feed?groupId'),
  ),
  ...feature('progress',
    me('app.progress-moodTab', '/progress/moodTab?tab', { reloadOnSearch: false }),
  ),
  ...feature('habits',
    home('app.habits', '/habits?date', { reloadOnSearch: false, params: { backState: null, connection: null, backStateParams: null } }),
    me('app.paths-habits', '/habits?date', { reloadOnSearch: false }),
    home('app.habits-add', '/habits/add'),
    home('app.habits-create', '/habits/create?habitId&habitName'),
    home('app.home-Mood', '/home/mood?habitId'),
    explore('app.paths-Mood', '/tools/paths/mood?habitId'),
    explore('app.tools-Mood', '/tools/mood?habitId'),
    home('app.habits-Mood', '/home/mood?habitId&day'),
    me('app.progress-MoodRating', '/home/mood?habitId&day'),
    home('app.habits-generic', '/habits/generic?experiencedDate&habitId'),
  ),
  ...feature('relax',
    home('app.relax', '/relax', { params: { backState: null, connection: null } }),
    home('app.relax-activityConfig', '/relax/activityConfig?exercise&meditationId', { params: { backState: null, backStateParams: null, recommendationId: handed<number>(), activitySource: handed<ActivitySource>() } }),
    home('app.breathe-help', '/breathe/help?intro&cycleLength&bgAudioSource&src&meditationMode&breathingSounds'),
    home('app.relax-record-help', '/relax/record/help?intro&nextState&maxTime&cycleLength&bgAudioSource&meditationMode'),
    home('app.breathe-record', '/breathe/record?src&maxTime&meditationMode', { reloadOnSearch: false, data: { audioPrefix: 'breathe', nextState: 'app.breathe-exercise', helpState: 'app.relax-record-help', nextHelpState: 'app.breathe-help', nextHelpStatePreference: 'completed_breathe_intro', clearRethinkState: false } }),
    home('app.breathe-exercise', '/breathe/exercise?src&cycleLength&bgAudioSource&cycles&meditationMode&exercise&breathingSounds'),
    home('app.narration-exercise', '/narration/exercise?src&bgAudioSource&meditationMode&meditationLength&playBell'),
  ),
  ...feature('thoughts',
    home('app.thoughts-list', '/thoughts/list', { params: { backState: null, backStateParams: null, connection: null } }),
    me('app.paths-thoughts-list', '/paths/thoughts/list'),
    home('app.thought-completed', '/thoughts/text/complete?thoughtId&completed'),
    home('app.traps-completed', '/thoughts/text/trapscomplete?thoughtId&completed'),
    home('app.reframe-completed', '/thoughts/text/reframecomplete?thoughtId&completed'),
    home('app.evidence-completed', '/thoughts/text/evidencecomplete?thoughtId&completed'),
    home('app.beliefs-completed', '/thoughts/text/beliefscomplete?thoughtId&completed'),
    home('app.generictextthoughts', '/thoughts/text/generic?activityType&stepIndex&numSteps&thoughtId&option'),
    home('app.corebeliefevidence', '/thoughts/text/corebeliefevidence?activityType&stepIndex&numSteps&thoughtId&option&tagIndex&numTags'),
    home('app.evidencetextthoughts', '/thoughts/text/evidence?activityType&stepIndex&numSteps&thoughtId&option&tagIndex&numTags'),
    home('app.evidencequestions', '/thoughts/text/evidencequestions?activityType&stepIndex&numSteps&thoughtId&option'),
    home('app.distortedtextthoughts', '/thoughts/text/distortions?activityType&stepIndex&numSteps&thoughtId&option'),
    home('app.distortedtextpatterns', '/thoughts/text/distortionpatterns?activityType&stepIndex&numSteps&thoughtId&option&tagIndex'),
    home('app.contributingfactorstextthoughts', '/thoughts/text/contributingfactors?activityType&stepIndex&numSteps&thoughtId&option&tagIndex'),
    home('app.corebeliefstextthoughts', '/thoughts/text/corebeliefs?activityType&stepIndex&numSteps&thoughtId&option&tagIndex'),
    home('app.contributingfactorscomplete', '/thoughts/text/contributingfactorscomplete?thoughtId&completed'),
    home('app.generictextthoughts-help', '/thoughts/text/generic/help?intro&activityType&stepIndex&numSteps&thoughtId&option'),
    home('app.textthoughts-journalreview', '/thoughts/text/journalreview?thoughtId'),
    home('app.journal-record', '/thoughts/record?src&maxTime&journalType', { reloadOnSearch: false, data: { audioPrefix: 'journal', nextState: '', helpState: 'app.rethink-record-help', nextHelpState: '', nextHelpStatePreference: '', clearRethinkState: false } }),
    home('app.textthoughts-record', '/thoughts/text/record'),
    home('app.textthoughts-record-help', '/thoughts/text/record/help?intro'),
    home('app.textthoughts-analyze-help', '/thoughts/text/analyze/help?intro'),
    home('app.textthoughts-rethink', '/thoughts/text/rethink?thoughtId&activityType&stepIndex&numSteps&option'),
    home('app.rethink-record', '/rethink/record?src&maxTime', { reloadOnSearch: false, data: { audioPrefix: 'thoughts', nextState: 'app.rethink-replay', helpState: 'app.rethink-record-help', nextHelpState: 'app.rethink-replay-help', nextHelpStatePreference: 'completed_rethink_intro_replay', clearRethinkState: true } }),
    home('app.rethink-record-help', '/rethink/record/help?intro'),
    home('app.rethink-replay', '/rethink/replay?src&duration', { reloadOnSearch: false }),
    home('app.rethink-replay-help', '/rethink/replay/help?intro&src&duration'),
    home('app.rethink-analyze', '/rethink/analyze?src&thoughtId', { reloadOnSearch: false, data: { audioPrefix: 'rethink', nextState: 'app.tools', helpState: 'app.rethink-analyze-help', clearRethinkState: false } }),
    home('app.rethink-analyze-help', '/rethink/analyze/help?intro&thoughtId'),
  ),
  ...feature('goals',
    explore('app.goals', '/goals', { reloadOnSearch: false, params: { backState: handed<string>(), connection: null, subGoalId: handed<GoalId>(), goalId: null } }),
    explore('app.goals-addgoal', '/goals/add', { params: { origin: '' } }),
    explore('app.goals-add-your-own-goal', '/goals/yourOwn', { params: { origin: '' } }),
    explore('app.goals-steps', '/goals/steps', { params: { origin: null, selectedGoal: handed<AccountGoal>(), selectedGoalName: handed<string>(), selectedSubGoal: handed<GoalId>() } }),
    explore('app.goals-edit-goal-title', '/goals/edit-goal-title', { cache: true, params: { origin: null, selectedGoal: handed<AccountGoal>() } }),
    explore('app.goals-anxiety-wizard', '/goals/anxiety-wizard-intro'),
  ),
  ...feature('circleSupport',
    explore('app.circle-support', '/circlesupport/supporters'),
    explore('app.supporter-name', '/circlesupport/supporter-name', online),
    explore('app.supporter-roles', '/circlesupport/supporter-roles', { ...online, params: { supporter: handed<NewSupporter>() } }),
    explore('app.supporter-edit', '/circlesupport/supporter/{id}', online),
    explore('app.supporter-edit-name', '/circlesupport/supporter/{id}/name', online),
    explore('app.circle-support-wizard', '/circlesupport/wizard-intro'),
    explore('app.wizard-supporter-names', '/circlesupport/wizard-supporter-names', online),
    explore('app.wizard-supporter-roles', '/circlesupport/wizard-supporter-roles/{supporterRouteId}', { ...online, params: { supporters: handed<NewSupporter[]>() } }),
  ),
  ...feature('calmingStrategies',
    explore('app.calming-strategies', '/calming/reminders'),
    explore('app.calming-reminder', '/calming/reminders/{id}'),
    explore('app.calming-reminder-create', '/calming/reminder/schedule', { ...online, params: { reminder: handed<CalmingReminder>(), fromWizard: null } }),
    explore('app.calming-reminder-edit', '/calming/reminder/edit', { ...online, params: { reminder: handed<CalmingReminder>() } }),
    explore('app.calming-strategies-wizard', '/calming/wizard-intro', { cache: true, ...online }),
  ),
  ...feature('sleepRoutine',
    explore('app.sleep-routines', '/sleep-routines/routines'),
    explore('app.sleep-routine', '/sleep-routines/routines/{id}'),
    explore('app.sleep-routine-prep-room', '/sleep-routines/routines/prep-room/{id}'),
    explore('app.sleep-routine-limit-bad-habits', '/sleep-routines/routines/limit-bad-habits/{id}'),
    explore('app.sleep-routine-make-todo-list', '/sleep-routines/routines/make-todo-list/{id}'),
    explore('app.sleep-routine-put-away-list', '/sleep-routines/routines/put-away-list/{id}', online),
    explore('app.sleep-routine-strategies', '/sleep-routines/routines/my-strategies/{id}'),
    explore('app.sleep-routine-end', '/sleep-routines/routines/end'),
    explore('app.sleep-routine-new', '/sleep-routines/routines/new', online),
    explore('app.sleep-routine-edit', '/sleep-routines/routines/{id}/edit', { ...online, params: { routine: handed<SleepRoutine>() } }),
    explore('app.sleep-routine-wizard', '/sleeproutine/wizard-intro'),
    explore('app.wizard-reminder-step', '/sleeproutine/wizard-reminder-step', { ...online, params: { routine: handed<SleepRoutine>() } }),
    explore('app.wizard-prep-room-step', '/sleeproutine/wizard-prep-room-step', { ...online, params: { routine: handed<SleepRoutine>() } }),
    explore('app.wizard-prep-self-step', '/sleeproutine/wizard-prep-self-step', { ...online, params: { routine: handed<SleepRoutine>() } }),
    explore('app.wizard-strategies-step', '/sleeproutine/wizard-strategies-step', { ...online, params: { routine: handed<SleepRoutine>() } }),
    explore('app.wizard-create-routine', '/sleeproutine/wizard-create-routine', { ...online, params: { routine: handed<SleepRoutine>() } }),
  ),
  ...feature('careTeam',
    careTeam('app.careteam', '/careteam'),
  ),
  ...feature('therapy',
    careTeam('app.careteam-therapyAssess', '/assess', { ...online, params: { comingFromCareTeam: false } }),
    careTeam('app.careteam-therapyAssessPoll', '/poll', { ...online, params: { comingFromCareTeam: false, rolesOptions: [] as PollOption[] } }),
    careTeam('app.careteam-therapyAssessResource', '/resource', { ...online, params: { comingFromCareTeam: false } }),
    parent('app.therapy', '/therapy'),
  ),
  ...feature('careTeam',
    careTeam('app.documents', '/careteam/documents'),
  ),
  ...feature('sessions',
    careTeam('app.group-session-modules', '/careteam/group-session-modules', { ...online, params: { modules: handed<GroupSessionModule[]>() } }),
    careTeam('app.group-session-recordings', '/careteam/group-session-recordings/{id}', { ...online, params: { module: handed<GroupSessionModule>() } }),
    home('app.group-session-recordings-home', '/home/group-session-recordings/{id}', { ...online, params: { module: handed<GroupSessionModule>() } }),
    explore('app.group-session-recordings-path', '/tools/paths/group-session-recordings/{id}', { ...online, params: { module: handed<GroupSessionModule>() } }),
    careTeam('app.group-session-recording', '/careteam/group-session-recording', { ...online, params: { moduleName: handed<string>(), recording: handed<SessionRecording>() } }),
    home('app.group-session-recording-home', '/home/group-session-recording', { ...online, params: { moduleName: handed<string>(), recording: handed<SessionRecording>() } }),
    explore('app.group-session-recording-path', '/tools/paths/group-session-recording', { ...online, params: { moduleName: handed<string>(), recording: handed<SessionRecording>() } }),
  ),
  ...feature('therapy',
    parent('app.therapy.upgrade', '/upgrade', online),
    modal('app.therapy.upgrade.home', '/info', offline),
    modal('app.therapy.upgrade.therapyAssess', '/assess', online),
    modal('app.therapy.upgrade.therapyAssess.poll', '/poll', { ...online, params: { rolesOptions: [] as PollOption[] } }),
    modal('app.therapy.upgrade.therapyAssess.asessResource', '/resource', offline),
    modal('app.therapy.upgrade.locationSelect', '/location', { cache: true }),
    modal('app.therapy.upgrade.insurance', '/insurance', { cache: true, params: { location: handed<ClinicianPreferences['location']>(), upgradeMethod: handed<string>() } }),
    modal('app.therapy.upgrade.preferences', '/preferences', { cache: true, params: { location: handed<ClinicianPreferences['location']>(), insuranceCarrierId: handed<number>(), upgradeMethod: handed<string>() } }),
    modal('app.therapy.upgrade.therapists', '/therapists', { params: { preferences: handed<ClinicianPreferences>(), insuranceCarrierId: handed<number>(), upgradeMethod: handed<string>() } }),
  ),
  ...feature('careTeam',
    parent('app.coach-self-schedule', '/coach-self-schedule'),
    modal('app.coach-self-schedule.intro', '/intro', { ...online, params: { coach: handed<Practitioner>() } }),
    modal('app.coach-self-schedule.details', '/details', { ...online, params: { coach: handed<Practitioner>() } }),
  ),
  ...feature('community',
    careTeam('app.therapy-therapist-posts', '/therapy/therapist/posts?groupId&order', { cache: true, params: { therapist: handed<Practitioner>(), groupId: null } }),
    community('app.groups', '/groups', { cache: true }),
    community('app.communities', '/communities', { cache: true }),
    community('app.communities-notifications', '/communities/notifications', { cache: true }),
    community('app.communities-create-post', '/communities/create', { params: { post: handed<PostOrComment>(), isComment: null, groupId: handed<number>() } }),
    community('app.groups-help', '/groups/help?intro&groupId&order'),
    community('app.communities-help', '/communities/help?intro&groupId&order&postId&previousTab'),
    community('app.group-posts', '/groups/posts?groupId&order', { cache: true }),
    community('app.groups-profile', '/groups/profile?userId&nickname', { cache: true }),
    community('app.community-profile', '/community/profile?userId&nickname'),
    community('app.groups-users', '/groups/users?groupId'),
    community('app.communities-posts', '/communities/posts?groupId&order&previousTab', { cache: true, params: { groupId: null, order: null } }),
    community('app.groups-post-comments', '/groups/posts/comments?postId&order', { cache: true }),
    community('app.communities-post-comments', '/communities/posts/comments?postId&order&previousTab'),
  ),
  ...feature('explore',
    explore('app.tools', '/tools', { params: { activeTabId: 'tools-tab' } }),
  ),
  ...feature('collections',
    explore('app.collection', '/collection/{id}', { ...collectionOnline, params: { homeworkId: handed<number>() } }),
    explore('app.related-collection', '/collection/related/{id}', { ...collectionOnline, params: { homeworkId: handed<number>() } }),
    explore('app.transcript', '/transcript', { params: { title: '', text: '', doneCallback: null } }),
  ),
  ...feature('explore',
    explore('app.explore', '/explore', { params: { activeTabId: 'collections-tab' } }),
  ),
  ...feature('careTeam',
    careTeam('app.careteam-tab', '/careteamtab'),
  ),
  ...feature('paths',
    explore('app.paths', '/tools/paths', online),
    explore('app.path', '/tools/paths/{pathId}', { params: { backState: null, backStateParams: null } }),
    explore('app.path-day', '/tools/paths/{pathId}/days/{dayId}?homeworkId', { ...online, params: { backState: null, backStateParams: null } }),
    explore('app.journey-help', '/tools/paths/help/{pathId}', { params: { nextState: null, nextStateParams: null, backState: null } }),
    explore('app.infocard', '/tools/paths/infocard/{activityId}'),
  ),
  ...feature('assessments',
    home('app.assessment-intro', '/assessments/{assessmentId}/assessment-requests/{assessmentRequestId}/parts/{partIndex}/intro', { params: { questionIndex: null, isWeekly: null } }),
    home('app.assessment-question', '/assessments/{assessmentId}/assessment-requests/{assessmentRequestId}/parts/{partIndex}/questions/{questionIndex}', { params: { isWeekly: null } }),
  ),
  ...feature('sessions',
    home('app.group-session', '/group-session/{appointmentId}'),
  ),
  ...feature('login',
    login('app.login', '/login?showDataDisclaimer&reset'),
  ),
  ...feature('styleLibrary',
    home('app.style-library', '/style-library'),
  ),
  ...feature('sessions',
    page('videochat', '/videochat', { params: { token: handed<string>(), roomId: handed<string>() } }),
  ),
]

type Row = (typeof routes)[number]
export type StateName = Row['name']

/** What each screen can be given, by the names in its address and under `params` of its row. */
export type StateParams = { [State in Row as State['name']]: ParamsOf<State> }
type ParamsOf<State> =
  State extends StateRow<string, infer Params>
    ? // For a screen without parameters: an empty record type would take them all.
      [keyof Params] extends [never]
      ? Record<string, never>
      : {
          [Name in keyof Params]?: [Params[Name]] extends [null | undefined] ? Undeclared<Name> : Params[Name]
        }
    : never

/** What a row gives as `null` may be anything. */
type Undeclared<Name> = Name extends keyof Ways ? Ways[Name] | null : unknown
/** Where a screen leads on or back to: the rows above cannot name each other. */
interface Ways {
  backState: StateName
  backStateParams: Params
  nextState: StateName
  nextStateParams: Params
}

/** What a tap on a tab opens, by the view of its screens. */
export const TAB_ROOTS = {
  homeContent: 'app.home',
  toolContent: 'app.explore',
  careteamContent: 'app.careteam',
  communityContent: 'app.communities',
  progressContent: 'app.progress-moodTab',
} as const satisfies Record<string, StateName>

/** On these the tab bar shows, and nothing has to lead back from them. */
export const isTabRoot = (name = '') =>
  [...Object.values<string>(TAB_ROOTS), 'app.careteam-tab', 'app.groups', 'app.tools'].includes(name)

/** What a feature's `screens.ts` exports as `screens`. */
export type Screens = { [Name in StateName]?: Screen<StateParams[Name]> }
