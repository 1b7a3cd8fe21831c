import type { Component } from 'vue'
import { BACK_PRIORITY } from '../foundation/backButton.ts'
import type { Controller } from '../foundation/controller.ts'
import { newLayer } from '../foundation/layers.ts'
import { service, Service } from '../foundation/reactive.ts'
import type { Template } from '../router/screen.ts'
import { t } from '../texts.ts'
import { OverlayStack } from './overlayStack.ts'
import type { PopupButtonType } from './views.ts'

/** `template` is finished markup, or a component that works on `vm`. */
export type PopupContent<VM> =
  { template?: string; vm?: undefined } | { template: Template<VM>; vm: NoInfer<VM> & object }

interface PopupOptions {
  title?: string
  cssClass?: string
  /** Nothing that opens later covers it: for what must not be missed. */
  staysOnTop?: boolean
  /** Only for what the passcode lock itself asks. */
  overLock?: boolean
  /** A question that its screen asks: it closes with the screen. */
  askedBy?: Pick<Controller, 'onEnd'>
  /** For what tells why the session is over. */
  outlivesSession?: boolean
}

export interface PopupButton {
  text: string
  /** Without one it is the action. */
  type?: PopupButtonType
  /** The popup stays open when this prevents the event's default, for instance while a form has errors. */
  onTap?: (event: Event) => void
}

export type AlertOptions<VM> = PopupOptions & PopupContent<VM> & { okText?: string; okType?: PopupButtonType }
export type ConfirmOptions<VM> = AlertOptions<VM> & { cancelText?: string; cancelType?: PopupButtonType }
export type ShowOptions<VM> = PopupOptions & PopupContent<VM> & { buttons: PopupButton[] }

export class Popups extends Service {
  private readonly overlays = service(OverlayStack)

  /** Settles when the alert is closed, by whatever way. */
  async alert<VM>(options: AlertOptions<VM>): Promise<void> {
    await this.show({
      ...options,
      buttons: [{ text: options.okText ?? t('OK_GOT_IT'), type: options.okType }],
    })
  }

  /** True for the OK button, false for every other way of closing. */
  async confirm<VM>(options: ConfirmOptions<VM>): Promise<boolean> {
    let isConfirmed = false
    await this.show({
      ...options,
      buttons: [
        { text: options.cancelText ?? t('CANCEL'), type: options.cancelType ?? 'button-cancel' },
        {
          text: options.okText ?? t('CONFIRM'),
          type: options.okType,
          onTap: () => (isConfirmed = true),
        },
      ],
    })
    return isConfirmed
  }

  show<VM>(options: ShowOptions<VM>): Promise<void> {
    const { title, template, vm, cssClass, buttons, staysOnTop, overLock, askedBy, outlivesSession } = options
    return new Promise((resolve) => {
      const close = () => {
        takeAway()
        resolve()
      }
      const tap = (event: Event, button: PopupButton) => {
        button.onTap?.(event)
        if (!event.defaultPrevented) close()
      }
      const takeAway = this.overlays.add(
        {
          layer: newLayer(),
          level: overLock ? 'overLock' : staysOnTop ? 'onTop' : 'free',
          outlivesSession,
          view: {
            kind: 'popup',
            title,
            content: template as string | Component | undefined,
            vm,
            cssClass,
            buttons: buttons.map((button) => ({
              text: button.text,
              type: button.type,
              tap: (event) => tap(event, button),
            })),
          },
        },
        BACK_PRIORITY.popup,
        close,
      )
      askedBy?.onEnd(close)
    })
  }
}
