import { nextTick, type Component } from 'vue'
import { BACK_PRIORITY } from '../foundation/backButton.ts'
import { Controller } from '../foundation/controller.ts'
import { reportCaught } from '../foundation/errors.ts'
import { buildIn, newLayer, type Layer } from '../foundation/layers.ts'
import { createModalInstance, type ModalInstance } from '../foundation/modalCtrl.ts'
import { service, Service } from '../foundation/reactive.ts'
import type { Template } from '../router/screen.ts'
import { loadFiles } from './loadFiles.ts'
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
  /** For a page on the landscape, or on a dark ground of its own: the status bar keeps its light text. */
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

/** From the call that opens a modal to its end. */
class Opening<Data, Result> extends Controller {
  readonly instance: ModalInstance<Data, Result>

  constructor(data: Data, isLock = false) {
    super()
    this.instance = createModalInstance<Data, Result>(data, () => this.end())
    // The lock still covers what the member had open.
    this.on(isLock ? 'event:signOutDone' : 'event:signedOut', () => this.instance.dismiss())
  }
}

interface Content {
  readonly template: Component
  readonly vm: object
  /** For a close that does not come from the modal itself. */
  readonly close: () => void
}

/** Page modals and boxes. Nobody has to watch the promises: dismissals are no errors, and errors are reported. */
export class ModalStack extends Service {
  private readonly overlays = service(OverlayStack)
  /** By id, the top one last. An id without an entry belongs to a modal that is still being made. */
  private readonly modals = new Map<string, Entry | undefined>()

  /** Shows a template that works on the screen that opens it, and closes when that screen is left. */
  open<VM extends object>(
    options: ModalOptions & { template: Template<VM>; vm: NoInfer<VM> },
  ): Promise<OpenModal> {
    const { template, vm } = options
    return unwatched(
      this.show<void, void>(options, undefined, (opening) => {
        const { instance } = opening
        if (vm instanceof Controller) {
          opening.onEnd(vm.onEnd(instance.dismiss))
          // Out of sight already, it shows the flow that covers its screen.
          if (vm.isShown) opening.onEnd(vm.whileShown(() => instance.dismiss))
        }
        return { template: template as Component, vm, close: instance.close }
      }),
    )
  }

  /** Shows a modal that has a controller of its own. */
  openOwn<Data, Result>(
    options: ModalOptions,
    load: () => Promise<Modal<Data, Result>>,
    data: Data,
  ): Promise<OpenModal<Result>> {
    return unwatched(
      this.show<Data, Result>(options, data, async (opening) => {
        const { template, controller } = await loadFiles(load)
        // The member has signed out meanwhile.
        if (opening.hasEnded) throw undefined
        const vm = buildIn(opening.layer, () => new controller(opening.instance))
        opening.onEnd(() => vm.end())
        return { template, vm, close: opening.instance.dismiss }
      }),
    )
  }

  /** The same for callers that only want the outcome. */
  ask<Data, Result>(options: ModalOptions, load: () => Promise<Modal<Data, Result>>, data: Data) {
    return unwatched(this.openOwn(options, load, data).then(({ result }) => result))
  }

  /** Without a modal: closes the top one, unless the back button may not close it. */
  async close(modal?: OpenModal<unknown>): Promise<undefined> {
    const top = this.shown.at(-1)
    if (modal) this.shown.find(({ layer }) => layer === modal.layer)?.close()
    else if (top?.options.hardwareBackButtonClose !== false) top?.close()
    await nextTick()
  }

  /** The latest first. One that is still being made stays. */
  async closeAll() {
    for (const entry of this.shown.reverse()) entry.close()
    await nextTick()
  }

  /** Also while one is still being made. */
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
    make: (opening: Opening<Data, Result>) => Content | Promise<Content>,
  ): Promise<OpenModal<Result>> {
    const { modalId } = options
    // Refused: rejected without a reason, as a dismissal is.
    if (this.modals.has(modalId)) throw undefined
    this.modals.set(modalId, undefined)
    const opening = buildIn(newLayer(), () => new Opening<Data, Result>(data, options.isLock))
    opening.onEnd(() => this.modals.delete(modalId))
    const { layer, instance } = opening
    try {
      const content = await make(opening)
      opening.onEnd(this.place(options, content, layer, () => instance.dismiss()))
      const { result } = instance
      this.modals.set(modalId, { modalId, layer, result, options, close: content.close })
      // Once more: it may have ended while it was made, and is then forgotten at once.
      opening.onEnd(() => this.modals.delete(modalId))
      await nextTick()
      return { modalId, layer, result }
    } catch (error) {
      instance.dismiss(error)
      reportCaught(error, `${modalId} could not open`)
      throw error
    }
  }

  /** The returned function takes the modal off the page. */
  private place(options: ModalOptions, { template, vm }: Content, layer: Layer, dismiss: () => void) {
    const { frame, isLock, backdropClickToClose = true, hardwareBackButtonClose = true } = options
    const isBox = frame === 'box'
    const view: ModalView = {
      kind: 'modal',
      template,
      vm,
      isBox,
      isStill: options.animation === 'none',
      isOnPicture: !!options.ignoreStatusBar,
      tapOutside: backdropClickToClose ? dismiss : undefined,
    }
    return this.overlays.add(
      { layer, level: isLock ? 'lock' : 'free', view },
      isBox || isLock ? BACK_PRIORITY.modalPopup : BACK_PRIORITY.modal,
      options.onBack ?? (hardwareBackButtonClose ? dismiss : () => {}),
    )
  }
}

/** Rejections of the promise that nobody waits for are no errors of their own. */
function unwatched<T>(promise: Promise<T>) {
  promise.catch(() => {})
  return promise
}
