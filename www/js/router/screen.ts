import type { Component } from 'vue'
import type { ScreenCtrl, ScreenState } from '../foundation/screenCtrl.ts'

export type Template<VM> = new (...args: never[]) => { $props: { vm: VM } }
type ScreenClass<VM> = new (state: ScreenState) => VM & ScreenCtrl

export interface Screen {
  readonly template: Component
  readonly controller: ScreenClass<ScreenCtrl>
}

/** Pairs a template with its controller; the compiler checks that the template's `vm` fits. */
export function screen<VM>(template: Template<VM>, controller: ScreenClass<NoInfer<VM>>): Screen {
  return { template: template as Component, controller: controller as ScreenClass<ScreenCtrl> }
}
