/*
 * Builds the models of two line graphs from clients' answers to one questionnaire. An update picks
 * the questionnaire, lets seriesOf make the lines with days since a client's first answers as x,
 * and derives the 30-day lines from the same points with the time itself as x. Both graphs get the
 * same top for their y axis, so equal scores are equally high. The titles start out general and
 * take the questionnaire's name once the service has replied. As a side effect, the clients passed
 * in get their firstAssessment and lastAssessment set.
 */
import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import type { ChartPoint, ChartSeries, ClientChart } from '../../clientservices/practitioners/chart.ts'
import type {
  ClientAssessmentRequest,
  PractitionerClient,
} from '../../clientservices/practitioners/client.ts'
import { ClientAssessmentsService } from '../../clientservices/practitioners/clientAssessmentsService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { formatDate } from '../../helpers/dates.ts'
import { escapeMarkup } from '../../helpers/escapeMarkup.ts'
import { keyOrText } from '../../texts.ts'

const DAY = 86_400_000
/**
 * The y axis reaches at least this far; a higher maxScore, such as 63, stretches it.
 */
const USUAL_TOP = 24
/** Until the name of the questionnaire is there. */
const ALL_TIME = 'All Time Assessments'
const THIRTY_DAYS = '30 Day Assessments'
const COLORS = ['#E77D8D', '#AB8FBF', '#48A3B6', '#4BA578', '#919640', '#C77C4A']

export interface AssessmentPoint extends ChartPoint {
  finishedAt: number
  scoreType: string
  client: PractitionerClient
}

/** The screen below the graph. */
export interface AssessmentGraphHost {
  goToClientTab(clientId: number, tab: 'assessments'): void
}

/** How a practitioner's clients fare in one questionnaire: since their first answers, and in the last 30 days. */
export class AssessmentGraphCtrl extends Controller {
  private readonly host: AssessmentGraphHost
  /**
   * The object stays and only its id changes; -1 stands until a questionnaire is chosen.
   */
  readonly graphAssessment = { id: -1 }
  readonly clientAssessments: ClientChart<AssessmentPoint> = {
    title: ALL_TIME,
    height: 240,
    xAxis: { min: 0, title: 'Days From First Assessment', labelOf: (x) => String(Math.round(x)) },
    yAxis: { min: 0, max: USUAL_TOP },
    series: [],
    tooltip: (point) => `${told(point)}<br>${point.x} Days`,
  }
  readonly thirtyDayAssessments: ClientChart<AssessmentPoint> = {
    title: THIRTY_DAYS,
    height: 240,
    xAxis: { title: 'Past 30 Days', labelOf: (x) => formatDate(x, 'MMM D') },
    yAxis: { min: 0, max: USUAL_TOP },
    series: [],
    tooltip: told,
  }
  availableClientAssessmentIds: number[] = []

  constructor(host: AssessmentGraphHost) {
    super()
    this.host = host
    // Lets the titles name the remembered questionnaire early; the series stay empty until the
    // first update.
    const last = service(PreferencesService).getUserPreference('practitioner_last_overview_assessment')
    if (last) this.setAssessmentGraphId(Number(last))
  }

  open({ client }: AssessmentPoint) {
    this.host.goToClientTab(client.clientId, 'assessments')
  }

  /** Without an assessment, the first one that any client was asked for. */
  updateClientAssessmentGraph(filteredClients: PractitionerClient[] = [], assessmentId = 0) {
    const requests = filteredClients.flatMap((client) => client.assessmentRequests ?? [])
    // Undefined when there is neither an id nor a request. Then the lines are empty and the id
    // chosen before is kept.
    const shownId = assessmentId > 0 ? assessmentId : requests[0]?.assessmentId
    const series = filteredClients.flatMap((client, place) => seriesOf(client, place, shownId))
    const scores = requests.filter((request) => request.assessmentId === shownId).flatMap(scoresOf)
    // The usual top is in the list, so there is a value even without scores: 21 gives 24, and 63
    // gives 63.
    const max = Math.max(USUAL_TOP, ...scores.map(({ maxScore }) => maxScore))
    Object.assign(this.clientAssessments, { title: ALL_TIME, series, yAxis: { min: 0, max } })

    const now = Date.now()
    // Counts back from today's midnight, not from the present hour, so answers given early on the
    // first day are still included.
    const min = new Date(now).setHours(0, 0, 0, 0) - 30 * DAY
    // Assigns into the axis, as a new object would lose its title and labelOf.
    Object.assign(this.thirtyDayAssessments.xAxis, { min, max: now })
    // Lines and points are copied, because the all-time graph still needs x in days while x
    // becomes finishedAt here. A line with only older answers stays, without points.
    Object.assign(this.thirtyDayAssessments, {
      title: THIRTY_DAYS,
      series: series.map((line) => ({
        ...line,
        points: line.points
          .filter(({ finishedAt }) => finishedAt >= min)
          .map((point) => ({ ...point, x: point.finishedAt })),
      })),
      yAxis: { min: 0, max },
    })
    // Unanswered requests count too. The Set merges duplicates, and the comparator sorts by
    // number, as the default order would put 10 before 2.
    const ids = new Set(requests.map((request) => Number(request.assessmentId)))
    this.availableClientAssessmentIds = [...ids].sort((a, b) => a - b)
    if (shownId) this.setAssessmentGraphId(shownId)
  }

  private setAssessmentGraphId(id: number) {
    this.graphAssessment.id = id
    const name = ({ shortName }: { shortName: string }) => {
      // Another questionnaire may have been chosen while this reply was on its way; a late name
      // must not replace the newer one.
      if (this.graphAssessment.id !== id) return
      this.clientAssessments.title = `All Time ${shortName}`
      this.thirtyDayAssessments.title = `30 Day ${shortName}`
    }
    // The titles can do without the name.
    service(ClientAssessmentsService)
      .getClientAssessment(id)
      .then(name, () => {})
  }
}

const isComplete = ({ userAssessment }: ClientAssessmentRequest) => userAssessment?.status === 'COMPLETE'
const scoresOf = (request: ClientAssessmentRequest) =>
  isComplete(request) ? (request.userAssessment!.scores ?? []) : []

/** One line for each score. Notes the first and the last answers in the client. */
function seriesOf(client: PractitionerClient, place: number, assessmentId?: number) {
  const complete = (client.assessmentRequests ?? []).filter(
    (request) => request.assessmentId === assessmentId && isComplete(request),
  )
  const answers = complete.map(({ userAssessment }) => userAssessment!)
  // Day 0 is the first complete answer in list order, while the last one is found by its time.
  const first = answers[0]?.finishedAt ?? undefined
  // Without answers this is -Infinity, which matches no request, so lastAssessment becomes
  // undefined.
  const lastTime = Math.max(...answers.map(({ finishedAt }) => finishedAt!))
  client.firstAssessment = first
  client.lastAssessment = complete.find(({ userAssessment }) => userAssessment!.finishedAt === lastTime)
  const lines = new Map<string, ChartSeries<AssessmentPoint>>()
  for (const { finishedAt, scores = [] } of answers)
    for (const { name: scoreType, score: y } of scores) {
      // Goes by the client's place, so the lines of one client share a colour. The seventh client
      // gets the first colour again, as 6 % 6 is 0.
      const color = COLORS[place % COLORS.length]!
      const line = lines.get(scoreType) ?? { name: `${shortNameOf(client)} `, color, points: [] }
      lines.set(scoreType, line)
      // Whole days of 24 hours, rounded down: answers from 40 and 10 days ago land on 0 and 30.
      const x = Math.floor((finishedAt! - first!) / DAY)
      line.points.push({ x, y, finishedAt: finishedAt!, scoreType, client })
    }
  return [...lines.values()]
}

const shortNameOf = ({ account }: PractitionerClient) => `${account.firstName} ${account.lastName.charAt(0)}.`

/**
 * The result is markup, so the name and the score type are escaped before they go in.
 */
function told({ finishedAt, client, scoreType, y }: AssessmentPoint) {
  const time = formatDate(finishedAt, 'MMM DD, YYYY h:mm a')
  const name = escapeMarkup(shortNameOf(client))
  return `<small>${time}</small><br><b>${name}</b>, ${escapeMarkup(keyOrText(scoreType))}: ${y}`
}
