import type { StateName } from '../../app.routes.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { ShellService } from '../../clientservices/shell/shellService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { bgVideo } from '../../platform/bgVideo.ts'

/** Between these two the film goes on as it is. */
const RELAXING: (StateName | undefined)[] = ['app.relax', 'app.relax-activityConfig']

/** The film behind the pages plays on some screens and rests on the others. */
export class FilmFollowUp extends Controller {
  private readonly router = service(RouterService)
  private readonly shell = service(ShellService)

  constructor() {
    super()
    this.on('event:screenChanged', ({ target, left }) => {
      void this.follow(target.name as StateName, left?.name as StateName | undefined)
    })
    this.shell.isFilmDue = true
    void this.follow(this.router.current?.name)
  }

  private async follow(name?: StateName, left?: StateName) {
    if (name === 'app.home' || name === 'app.login') {
      if ((await bgVideo.getVideoDuration()) > 0) this.shell.playVideo()
    } else if (!RELAXING.includes(name) || !RELAXING.includes(left)) this.shell.pauseVideo()
  }
}
