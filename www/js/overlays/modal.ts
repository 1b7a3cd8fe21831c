import type { Component } from 'vue'
import type { ModalCtrl, ModalInstance } from '../foundation/modalCtrl.ts'
import type { Template } from '../router/screen.ts'

type ModalClass<Data, Result> = new (instance: ModalInstance<Data, Result>) => ModalCtrl<Data, Result>

export interface Modal<Data, Result> {
  readonly template: Component
  readonly controller: ModalClass<Data, Result>
}

/** Pairs a modal's template with its controller; the compiler checks that the template's `vm` fits. */
export function modal<VM, Data, Result>(
  template: Template<VM>,
  controller: new (instance: ModalInstance<Data, Result>) => NoInfer<VM> & ModalCtrl<Data, Result>,
): Modal<Data, Result> {
  return { template: template as Component, controller }
}
