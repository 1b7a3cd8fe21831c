import { nextTick, type Component } from 'vue'
import { BACK_PRIORITY } from '../foundation/backButton.ts'
import { Controller } from '../foundation/controller.ts'
import { buildIn, type Layer } from '../foundation/layers.ts'
import { createModalInstance, type ModalInstance } from '../foundation/modalCtrl.ts'
import { service, Service } from '../foundation/reactive.ts'
import type { Template } from '../router/screen.ts'
import { wantDarkStatusBar } from './darkStatusBar.ts'
import type { Modal } from './modal.ts'
import { OverlayStack } from './overlayStack.ts'
import type { ModalView } from './views.ts'

export interface ModalOptions {
  /** One modal is open under an id at a time; a second open is refused. */
  modalId: string
  /** A page fills the screen; a box stands in its middle, over the dimmed screen. */
  frame?: 'page' | 'box'
  /** Pages slide up unless this says none. */
  animation?: 'slide-in-up' | 'none'
  /** False: a tap beside the box does nothing. */
  backdropClickToClose?: boolean
  /** False: the back button does nothing. */
  hardwareBackButtonClose?: boolean
  /** What the back button does in place of dismissing the modal, for instance ask first. */
  onBack?: () => void
  /** For a page that is not light: the status bar keeps its light text. */
  ignoreStatusBar?: boolean
  /** Lies above everything but what is opened with `overLock`. */
  isLock?: boolean
}

export interface OpenModal<Result = void> {
  readonly modalId: string
  readonly layer: Layer
  /** Settles once, however the modal ends. A dismissal rejects it, mostly without a reason. */
  readonly result: Promise<Result>
}

interface Entry extends OpenModal<unknown> {
  readonly options: ModalOptions
  readonly close: () => void
}

interface Content {
  readonly template: Component
  readonly vm: object
  /** For a close that does not come from the modal itself. */
  readonly close: () => void
}

/** From the call that opens a modal to its end. */
class Opening extends Controller {}

export class ModalStack extends Service {
  private readonly overlays = service(OverlayStack)
  /** By id, the top one last. An id without an entry belongs to a modal that is still being made. */
  private readonly modals = new Map<string, Entry | undefined>()

  /** Shows a template that works on the screen that opens it, and ends with that screen. */
  open<VM extends object>(
    options: ModalOptions & { template: Template<VM>; vm: NoInfer<VM> },
  ): Promise<OpenModal> {
    const { template, vm } = options
    return this.show<void, void>(options, undefined, (instance) => {
      if (vm instanceof Controller) vm.onEnd(instance.dismiss)
      return { template: template as Component, vm, close: instance.close }
    })
  }

  /** Shows a modal that has a controller of its own. */
  openOwn<Data, Result>(options: ModalOptions, load: () => Promise<Modal<Data, Result>>, data: Data) {
    return this.show<Data, Result>(options, data, async (instance, opening, layer) => {
      const { template, controller } = await load()
      const vm = buildIn(layer, () => new controller(instance))
      opening.onEnd(() => vm.end())
      return { template, vm, close: instance.dismiss }
    })
  }

  /** Without a modal: closes the top one, unless the back button may not close it. */
  async close(modal?: OpenModal<unknown>): Promise<undefined> {
    const top = this.shown.at(-1)
    if (modal) this.shown.find(({ layer }) => layer === modal.layer)?.close()
    else if (top?.options.hardwareBackButtonClose !== false) top?.close()
    await nextTick()
  }

  /** The latest first. One that is still opening stays. */
  async closeAll() {
    for (const entry of this.shown.reverse()) entry.close()
    await nextTick()
  }

  isAnyOpen() {
    return this.modals.size > 0
  }

  byId(modalId: string): OpenModal<unknown> | undefined {
    return this.modals.get(modalId)
  }

  top(): OpenModal<unknown> | undefined {
    return this.shown.at(-1)
  }

  private get shown() {
    return [...this.modals.values()].filter((entry) => entry !== undefined)
  }

  private async show<Data, Result>(
    options: ModalOptions,
    data: Data,
    make: (
      instance: ModalInstance<Data, Result>,
      opening: Opening,
      layer: Layer,
    ) => Content | Promise<Content>,
  ): Promise<OpenModal<Result>> {
    const { modalId } = options
    // Refused: rejected without a value, as a dismissal is.
    if (this.modals.has(modalId)) throw undefined
    this.modals.set(modalId, undefined)
    const opening = new Opening()
    opening.onEnd(() => this.modals.delete(modalId))
    const instance = createModalInstance<Data, Result>(data, () => opening.end())
    try {
      const layer = Symbol(modalId)
      const content = await make(instance, opening, layer)
      const isBox = options.frame === 'box'
      const dismiss = () => instance.dismiss()
      const view: ModalView = {
        kind: 'modal',
        modalId,
        template: content.template,
        vm: content.vm,
        isBox,
        isStill: options.animation === 'none',
        tapOutside: options.backdropClickToClose === false ? undefined : dismiss,
      }
      const takeAway = this.overlays.add(
        { layer, level: options.isLock ? 'lock' : 'modal', view },
        isBox || options.isLock ? BACK_PRIORITY.modalPopup : BACK_PRIORITY.modal,
        options.onBack ?? (options.hardwareBackButtonClose === false ? () => {} : dismiss),
      )
      if (!isBox && !options.ignoreStatusBar) opening.onEnd(wantDarkStatusBar())
      const entry = { modalId, layer, options, result: instance.result, close: content.close }
      this.modals.delete(modalId)
      this.modals.set(modalId, entry)
      opening.onEnd(() => {
        takeAway()
        this.modals.delete(modalId)
      })
      await nextTick()
      return entry
    } catch (error) {
      instance.dismiss(error)
      throw error
    }
  }
}
