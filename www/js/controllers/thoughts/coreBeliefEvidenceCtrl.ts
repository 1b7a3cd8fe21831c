import { t } from '../../texts.ts'
import { EvidenceTextThoughtsCtrl } from './evidenceTextThoughtsCtrl.ts'

/** Weighs the deepest belief that the step before has found. */
export class CoreBeliefEvidenceCtrl extends EvidenceTextThoughtsCtrl {
  protected override readonly numTags = 1

  override getStepName() {
    return t('EVIDENCE_FOR_CORE_BELIEF')
  }

  override getStepByline() {
    const { type = 'thought' } = this.activity.steps[this.stepIndex - 1] ?? {}
    return this.thoughtObject.recordings[type]?.tags?.at(-1)?.tagString ?? ''
  }
}
