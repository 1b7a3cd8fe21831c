import type { Component } from 'vue'
import type { ScreenCtrl, ScreenState } from '../foundation/screenCtrl.ts'

export type Template<VM> = new (...args: never[]) => { $props: { vm: VM } }
type ScreenClass<Params, VM = unknown> = new (state: ScreenState<Params>) => VM & ScreenCtrl<unknown>

/** `Params` is what the controller reads, and its row has to hand over. */
export interface Screen<Params = never> {
  readonly template: Component
  readonly controller: ScreenClass<Params>
}

/** Pairs a template with its controller; the compiler checks that the template's `vm` fits. */
export function screen<VM, Params>(
  template: Template<VM>,
  controller: ScreenClass<Params, NoInfer<VM>>,
): Screen<Params> {
  return { template: template as Component, controller }
}
