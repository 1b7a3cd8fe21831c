import { t } from '../../texts.ts'
import { ThoughtCompleteCtrl } from './thoughtCompleteCtrl.ts'

/** With the answers to the five questions, in their order. */
export class EvidenceCompleteCtrl extends ThoughtCompleteCtrl {
  getQuestionYesNo(index: number) {
    return t(this.showQuestionAnswer(index) ? 'YES' : 'NO')
  }

  showQuestionAnswer(index: number) {
    return this.getRecordingTagByIndex('thought', index)?.tagTypeString === 'positive'
  }

  getQuestionAnswer(index: number) {
    return this.getRecordingTagByIndex('thought', index)?.tagString
  }
}
