import { setErrorHandler } from '../../foundation/errors.ts'
import { Service } from '../../foundation/reactive.ts'
import { transform, type ReportItem } from './stackFrames.ts'

export interface LogOptions {
  enabled: boolean
  accessToken?: string
  environment?: string
  /** The source revision of the build. */
  codeVersion?: string
  captureUncaught: boolean
  verbose: boolean
  maxItems: number
  itemsPerMinute: number
  scrubFields: string[]
  sourceMapEnabled: boolean
  guessFrames: boolean
  enableTransform: boolean
}

/** What the client is told, once at the start and in parts later on. */
export interface ReportSettings extends Omit<LogOptions, 'enableTransform'> {
  scrubPaths: string[]
  scrubTelemetryInputs: boolean
  ignoredMessages: string[]
  transform?: (item: ReportItem) => void
  person?: { id: number | string }
}

/** An outside error-reporting service. Without one, errors only reach the console. */
export interface ErrorReporter {
  configure(settings: Partial<ReportSettings>): void
  error(error: unknown, extra?: Record<string, unknown>): void
}

const DEFAULT_CONFIG: LogOptions = {
  enabled: false,
  captureUncaught: false,
  verbose: false,
  maxItems: 100,
  itemsPerMinute: 10,
  scrubFields: [],
  sourceMapEnabled: true,
  guessFrames: true,
  enableTransform: false,
}

const SCRUB_FIELDS = [
  'email',
  'username',
  'firstname',
  'lastname',
  'name',
  'password',
  'passcode',
  'secret',
  'access_token',
  'accessToken',
]

export class LogService extends Service {
  private reporter?: ErrorReporter

  init(options: Partial<LogOptions>, reporter?: ErrorReporter) {
    this.reporter = reporter
    const { enableTransform, ...settings } = { ...DEFAULT_CONFIG, ...options }
    reporter?.configure({
      ...settings,
      scrubFields: [...settings.scrubFields, ...SCRUB_FIELDS],
      scrubPaths: ['request.query_string'],
      scrubTelemetryInputs: true,
      ignoredMessages: [
        ...['Script error', '$$nextSibling'],
        // The same notice, from older and newer browsers: a size is followed one frame later.
        ...['ResizeObserver loop limit exceeded', 'ResizeObserver loop completed'],
      ],
      transform: enableTransform ? transform : undefined,
    })
    setErrorHandler((error, cause) => {
      reporter?.error(error, { cause })
      console.error(cause ?? 'Caught:', error)
    })
  }

  /** For the rest of the run. */
  disable() {
    this.reporter?.configure({ enabled: false })
  }

  /** Reports name the member by id and by nothing else. */
  setUser(user?: { id?: number | string }) {
    if (user?.id) this.reporter?.configure({ person: { id: user.id } })
  }

  logError(message: string, extra?: Record<string, unknown>) {
    this.reporter?.error(message, extra)
  }
}
