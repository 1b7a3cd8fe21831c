import type { StateName, StateParams } from '../../app.routes.ts'
import { ActivityCatalogue } from '../../clientservices/activities/activityCatalogue.ts'
import { ActivityService } from '../../clientservices/activities/activityService.ts'
import { reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import { PathService } from '../../clientservices/paths/pathService.ts'
import { RecordingsService } from '../../clientservices/sessions/recordingsService.ts'
import type { SessionRecording } from '../../clientservices/sessions/recordings.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { t } from '../../texts.ts'

type Params = StateParams['app.group-session-recordings']

/** The recorded sessions of a journey's day. */
export class GroupSessionRecordingsCtrl extends ScreenCtrl<Params> {
  private readonly sessions = service(RecordingsService)
  module = this.state.params.module
  isLoading = false
  hasFailed = false

  constructor(state: ScreenState<Params>) {
    super(state)
    // Entered by its address alone.
    if (!this.module) void this.load()
  }

  get imageUrl() {
    return this.module ? service(PathService).getPathDayImage(this.module.id) : undefined
  }

  get recordingsDisplay() {
    return (this.module?.recordings ?? []).map((recording) => ({
      id: recording.id,
      title: getCoachName(recording),
      imageUrl: recording.coachPhotoUrl,
    }))
  }

  onPlayClicked(recordingId: number) {
    const recording = this.module?.recordings?.find(({ id }) => id === recordingId)
    if (!this.module || !recording) return
    const { id: pathDayId, name } = this.module
    const activity = service(ActivityCatalogue).activities.VIEWED_GROUP_SESSION!
    const metadata = { type: 'viewGroupSession', title: name, pathDayId } as const
    service(ActivityService).recordActivity({ ...activity, metadata })
    void this.sessions.navigateToRecording(this.state.name as StateName, { moduleName: name, recording })
  }

  async load() {
    const id = Number(this.state.params.id)
    this.isLoading = true
    this.hasFailed = false
    try {
      const modules = await this.sessions.getPublishedModules()
      const module = modules.find((other) => other.id === id)
      if (module)
        this.module = { ...module, recordings: await this.sessions.getPublishedModuleRecordings(id) }
    } catch (error) {
      this.hasFailed = true
      reportUnlessHttp(error, 'The recordings of a day cannot be found')
    } finally {
      this.isLoading = false
    }
  }
}

const getCoachName = ({ coachFirstName, coachLastName }: SessionRecording) =>
  [t('COACH'), coachFirstName, coachLastName && `${coachLastName[0]}.`].filter(Boolean).join(' ')
