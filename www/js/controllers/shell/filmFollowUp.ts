import type { StateName } from '../../app.routes.ts'
import { BackgroundFilm } from '../../clientservices/media/backgroundFilm.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { bgVideo } from '../../platform/bgVideo.ts'

/** Between these two the film goes on as it is. */
const RELAXING: (StateName | undefined)[] = ['app.relax', 'app.relax-activityConfig']

/** The film behind the pages plays on some screens and rests on the others. */
export class FilmFollowUp extends Controller {
  private readonly router = service(RouterService)

  constructor() {
    super()
    this.on('event:screenChanged', ({ target, left }) => {
      void this.follow(target.name as StateName, left?.name as StateName | undefined)
    })
    service(BackgroundFilm).isFilmDue = true
    void this.follow(this.router.current?.name)
  }

  private async follow(name?: StateName, left?: StateName) {
    if (name === 'app.home' || name === 'app.login') {
      if ((await bgVideo.getVideoDuration()) > 0) service(BackgroundFilm).playVideo()
    } else if (!RELAXING.includes(name) || !RELAXING.includes(left)) service(BackgroundFilm).pauseVideo()
  }
}
