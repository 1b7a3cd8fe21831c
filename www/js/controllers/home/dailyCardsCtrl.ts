import { LocaleService } from '../../clientservices/account/localeService.ts'
import { ActivityCatalogue } from '../../clientservices/activities/activityCatalogue.ts'
import { FeedService } from '../../clientservices/home/feedService.ts'
import { RelaxService } from '../../clientservices/relax/relaxService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { ShellService } from '../../clientservices/shell/shellService.ts'
import { ToolShortcutsService } from '../../clientservices/shell/toolShortcutsService.ts'
import { WEBSITE } from '../../environments/publicPages.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { browser } from '../../platform/browser.ts'
import { t, textOr } from '../../texts.ts'
import { feedFunctions } from './feedFunctions.ts'

/** The quote, the exercise and the music of the day. */
export class DailyCardsCtrl extends Controller {
  private readonly locale = service(LocaleService)
  private readonly catalogue = service(ActivityCatalogue)
  private readonly feed = service(FeedService)
  private readonly navigation = service(NavigationService)
  private readonly overlays = service(OverlayService)
  private readonly relaxation = service(RelaxService)
  private readonly shell = service(ShellService)
  private readonly shortcuts = service(ToolShortcutsService)

  get quote() {
    const item = this.feed.getItemOfType('quote')
    const key = `QUOTE_${item?.auxiliaryId}`
    return item && { number: item.auxiliaryId, text: textOr(key, ''), imageUrl: item.params?.imageUrl }
  }

  async addQuoteToHopeBoard() {
    feedFunctions.trackFeedItemClick('quote')
    const imageUrl = this.quote?.imageUrl
    if (!(await this.overlays.showConfirm(t('WANT_TO_ADD_TO_HOPE_FEED'), 'ADD'))) return
    await this.shell.goToPersonalFeed(imageUrl, 'image')
  }

  shareQuote() {
    const { number, text } = this.quote!
    const page = `${WEBSITE}/quote/${this.locale.getShortLocale().slice(0, 2)}/${number}`
    feedFunctions.share('Quote', `${t('SHARE_POST_TEXT')}\n\n${text}\n`, page)
  }

  /** Nothing until the exercises have come. */
  get meditation() {
    const id = this.feed.getItemOfType('relax')?.auxiliaryId
    return id === undefined ? undefined : this.catalogue.getActivityById(id)
  }

  openMeditation() {
    feedFunctions.trackFeedItemClick('relax')
    const exercise = this.relaxation.getExerciseObjectByActivityId(this.meditation?.name)
    const backState = this.navigation.getCurrentState()?.name
    if (exercise) this.shortcuts.goToSuggestedRelax(exercise, { backState })
  }

  shareMeditation() {
    const text = t('SHARE_MEDITATION_TEXT').replace('xxxxx', () => this.meditation?.title ?? '')
    feedFunctions.share('Relax', text)
  }

  get playlist() {
    return this.feed.getItemOfType('playlist')?.params
  }

  openPlaylist() {
    feedFunctions.trackFeedItemClick('playlist')
    browser.openOutside(this.playlist?.url ?? '')
  }

  sharePlaylist() {
    feedFunctions.share('Playlist', `${t('SHARE_PLAYLIST_TEXT')}\n`, this.playlist?.url)
  }
}
