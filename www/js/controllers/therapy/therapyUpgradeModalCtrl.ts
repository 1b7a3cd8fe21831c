import { TherapyService } from '../../clientservices/therapy/therapyService.ts'
import { ModalCtrl, type ModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'

/** Open as long as one of its steps is shown: whoever leaves them closes it, and the other way round. */
export class TherapyUpgradeModalCtrl extends ModalCtrl {
  private readonly therapy = service(TherapyService)

  constructor(instance: ModalInstance) {
    super(instance)
    this.onEnd(() => this.therapy.leaveSteps())
    this.on('event:screenChangeStart', ({ target }) => {
      if (!this.therapy.isStep(target)) instance.dismiss()
    })
  }
}
