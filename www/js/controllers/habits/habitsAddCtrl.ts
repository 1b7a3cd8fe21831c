import { AccountService } from '../../clientservices/account/accountService.ts'
import { AnalyticsService } from '../../clientservices/core/analyticsService.ts'
import { requireNetwork } from '../../clientservices/core/requireNetwork.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import type { HabitAndValues } from '../../clientservices/habits/habit.ts'
import { HabitCatalogue } from '../../clientservices/habits/habitCatalogue.ts'
import { HabitsService } from '../../clientservices/habits/habitsService.ts'
import { HabitTexts } from '../../clientservices/habits/habitTexts.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { ShellService } from '../../clientservices/shell/shellService.ts'
import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'
import { t } from '../../texts.ts'

/** What the member could track, too. A tap adds it. */
export class HabitsAddCtrl extends ScreenCtrl {
  private readonly account = service(AccountService)
  private readonly analytics = service(AnalyticsService)
  private readonly habitsService = service(HabitsService)
  private readonly habitTexts = service(HabitTexts)
  private readonly habitCatalogue = service(HabitCatalogue)
  private readonly overlays = service(OverlayService)
  private selected: Record<number, HabitAndValues> = {}

  /** The built-in ones first. Mood is none of them, whatever it is called. */
  readonly habits = this.derived(() =>
    [...this.habitsService.getPotentialAccountHabits()]
      .filter(({ name }) => !name.toLowerCase().includes('mood'))
      .sort((one, other) => one.id - other.id),
  )

  goBack() {
    service(ShellService).goBack()
  }

  getHabitName(habit: HabitAndValues) {
    return this.habitTexts.getHabitName(habit)
  }

  isSelected({ id }: HabitAndValues) {
    return id in this.selected
  }

  isOwn({ creatorId }: HabitAndValues) {
    return creatorId === this.account.getAccountUser().account?.id
  }

  async addHabit(habit: HabitAndValues) {
    if (!requireNetwork('HABITS_ERROR_OFFLINE')) return
    if (this.isSelected(habit)) delete this.selected[habit.id]
    else this.selected[habit.id] = habit
    const added = Object.values(this.selected).sort((one, other) => one.id - other.id)
    if (added.length === 0) return service(NavigationService).goBack()
    const habitIds = added.map(({ id }) => id)
    try {
      const request = this.habitCatalogue.addHabits(habitIds)
      await this.overlays.loading.showForPromise(request, `${t('HABITS_ADDING_ACTIVITY')}...`)
    } catch (error) {
      // The next tap tries again.
      this.selected = {}
      tellFailure(error, t('HABITS_ERROR_ADDING_HABIT'))
      return
    }
    broadcast('event:addedHabits', { habitIds })
    for (const each of added) {
      this.habitCatalogue.addLocalHabit(each)
      this.analytics.eventTrack('addHabits', {
        category: 'habits',
        label: this.habitsService.builtInName(each),
      })
    }
    if (!this.hasEnded) service(NavigationService).goBack()
  }

  async deleteHabit({ id }: HabitAndValues) {
    if (!(await this.overlays.confirmDeletion(t('CUSTOM_HABIT_REMOVE_CONFIRMATION')))) return
    try {
      const request = this.habitCatalogue.deleteCustomHabit(id)
      await this.overlays.loading.showForPromise(request, `${t('HABITS_REMOVING_ACTIVITY')}...`)
      delete this.selected[id]
    } catch (error) {
      tellFailure(error, t('HABITS_REMOVING_ACTIVITY_ERROR'))
    }
  }
}
