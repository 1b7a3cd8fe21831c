import type { StateParams } from '../../app.routes.ts'
import { reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import { RecordingsService } from '../../clientservices/sessions/recordingsService.ts'
import type { GroupSessionModule } from '../../clientservices/sessions/recordings.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import type { AccordionGroup } from '../../components/accordionList/accordionList.vue'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { keyOrText } from '../../texts.ts'

interface ModuleItem {
  id: number
  title: string
}

type Params = StateParams['app.group-session-modules']

/** The days of journeys that have recorded sessions. */
export class GroupSessionModulesCtrl extends ScreenCtrl<Params> {
  private readonly sessions = service(RecordingsService)
  modules = this.state.params.modules ?? []
  isLoading = false
  hasFailed = false
  isFetchingRecordings = false
  readonly modulesDisplay = this.derived(() => groupsOf(this.modules))

  constructor(state: ScreenState<Params>) {
    super(state)
    // Entered by its address alone.
    if (!state.params.modules) void this.load()
  }

  async onSelected({ id }: ModuleItem) {
    if (this.isFetchingRecordings) return
    this.isFetchingRecordings = true
    try {
      const recordings = await this.sessions.getPublishedModuleRecordings(id)
      const module = this.modules.find((other) => other.id === id)!
      if (recordings.length > 0 && this.isShown)
        await service(NavigationService).navigate('app.group-session-recordings', {
          id,
          module: { ...module, recordings },
        })
    } catch (error) {
      reportUnlessHttp(error, 'The recordings of a day cannot be opened')
    } finally {
      this.isFetchingRecordings = false
    }
  }

  async load() {
    this.isLoading = true
    this.hasFailed = false
    try {
      this.modules = await this.sessions.getPublishedModules()
    } catch (error) {
      this.hasFailed = true
      reportUnlessHttp(error, 'The recorded sessions cannot be found')
    } finally {
      this.isLoading = false
    }
  }
}

/** A journey each, in the order of its first day here. */
function groupsOf(modules: readonly GroupSessionModule[]): AccordionGroup<ModuleItem>[] {
  const journeys = new Map<number, AccordionGroup<ModuleItem>>()
  for (const { id, name, pathId, pathName } of modules) {
    const journey = journeys.get(pathId) ?? { title: keyOrText(pathName), shouldExpand: false, items: [] }
    journey.items.push({ id, title: keyOrText(name) })
    journeys.set(pathId, journey)
  }
  return [...journeys.values()]
}
