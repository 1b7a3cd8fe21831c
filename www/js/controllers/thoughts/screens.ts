import JournalRecord from '../../../views/thoughts/journal.record.vue'
import RethinkAnalyzeHelp from '../../../views/thoughts/rethink.analyze.help.vue'
import RethinkAnalyze from '../../../views/thoughts/rethink.analyze.vue'
import RethinkRecordHelp from '../../../views/thoughts/rethink.record.help.vue'
import RethinkRecord from '../../../views/thoughts/rethink.record.vue'
import RethinkReplayHelp from '../../../views/thoughts/rethink.replay.help.vue'
import RethinkReplay from '../../../views/thoughts/rethink.replay.vue'
import ThoughtCompleteBeliefs from '../../../views/thoughts/thought.complete.beliefs.vue'
import ThoughtCompleteEvidence from '../../../views/thoughts/thought.complete.evidence.vue'
import ThoughtCompleteReframe from '../../../views/thoughts/thought.complete.reframe.vue'
import ThoughtCompleteTraps from '../../../views/thoughts/thought.complete.traps.vue'
import ThoughtComplete from '../../../views/thoughts/thought.complete.vue'
import ThoughtsList from '../../../views/thoughts/thoughts.list.vue'
import ContributingFactorsComplete from '../../../views/thoughts/thoughts.text.contributingfactors.complete.vue'
import ContributingFactors from '../../../views/thoughts/thoughts.text.contributingfactors.vue'
import CoreBeliefs from '../../../views/thoughts/thoughts.text.corebeliefs.vue'
import Distortions from '../../../views/thoughts/thoughts.text.distortions.vue'
import Evidence from '../../../views/thoughts/thoughts.text.evidence.vue'
import EvidenceQuestions from '../../../views/thoughts/thoughts.text.evidencequestions.vue'
import GenericHelp from '../../../views/thoughts/thoughts.text.generic.help.vue'
import Generic from '../../../views/thoughts/thoughts.text.generic.vue'
import JournalReview from '../../../views/thoughts/thoughts.text.journalreview.vue'
import Rethink from '../../../views/thoughts/thoughts.text.rethink.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { AddTagsCtrl } from './addTagsCtrl.ts'
import { ContributingFactorsCompleteCtrl } from './contributingFactorsCompleteCtrl.ts'
import { CoreBeliefEvidenceCtrl } from './coreBeliefEvidenceCtrl.ts'
import { CoreBeliefsCtrl } from './coreBeliefsCtrl.ts'
import { DistortionTextPatternsCtrl } from './distortionTextPatternsCtrl.ts'
import { DistortionTextThoughtsCtrl } from './distortionTextThoughtsCtrl.ts'
import { EvidenceCompleteCtrl } from './evidenceCompleteCtrl.ts'
import { EvidenceQuestionsCtrl } from './evidenceQuestionsCtrl.ts'
import { EvidenceTextThoughtsCtrl } from './evidenceTextThoughtsCtrl.ts'
import { GenericTextThoughtsCtrl } from './genericTextThoughtsCtrl.ts'
import { JournalRecordCtrl } from './journalRecordCtrl.ts'
import { RethinkAnalyzeHelpCtrl } from './rethinkAnalyzeHelpCtrl.ts'
import { RethinkRecordCtrl } from './rethinkRecordCtrl.ts'
import { RethinkRecordHelpCtrl } from './rethinkRecordHelpCtrl.ts'
import { RethinkReplayCtrl } from './rethinkReplayCtrl.ts'
import { RethinkReplayHelpCtrl } from './rethinkReplayHelpCtrl.ts'
import { TextThoughtsGenericHelpCtrl } from './textThoughtsGenericHelpCtrl.ts'
import { TextThoughtsJournalReviewCtrl } from './textThoughtsJournalReviewCtrl.ts'
import { TextThoughtsRethinkCtrl } from './textThoughtsRethinkCtrl.ts'
import { ThoughtCompleteCtrl } from './thoughtCompleteCtrl.ts'
import { ThoughtsListCtrl } from './thoughtsListCtrl.ts'

export const screens = {
  'app.thoughts-list': screen(ThoughtsList, ThoughtsListCtrl),
  'app.paths-thoughts-list': screen(ThoughtsList, ThoughtsListCtrl),
  // Addresses of an earlier way to write thoughts.
  'app.textthoughts-record': screen(ThoughtsList, ThoughtsListCtrl),
  'app.textthoughts-record-help': screen(ThoughtsList, ThoughtsListCtrl),
  'app.textthoughts-analyze-help': screen(ThoughtsList, ThoughtsListCtrl),
  'app.generictextthoughts': screen(Generic, GenericTextThoughtsCtrl),
  'app.generictextthoughts-help': screen(GenericHelp, TextThoughtsGenericHelpCtrl),
  'app.distortedtextthoughts': screen(Distortions, DistortionTextThoughtsCtrl),
  'app.distortedtextpatterns': screen(Generic, DistortionTextPatternsCtrl),
  'app.textthoughts-rethink': screen(Rethink, TextThoughtsRethinkCtrl),
  'app.evidencetextthoughts': screen(Evidence, EvidenceTextThoughtsCtrl),
  'app.corebeliefevidence': screen(Evidence, CoreBeliefEvidenceCtrl),
  'app.evidencequestions': screen(EvidenceQuestions, EvidenceQuestionsCtrl),
  'app.contributingfactorstextthoughts': screen(ContributingFactors, AddTagsCtrl),
  'app.corebeliefstextthoughts': screen(CoreBeliefs, CoreBeliefsCtrl),
  'app.rethink-record-help': screen(RethinkRecordHelp, RethinkRecordHelpCtrl),
  'app.rethink-replay-help': screen(RethinkReplayHelp, RethinkReplayHelpCtrl),
  'app.rethink-analyze-help': screen(RethinkAnalyzeHelp, RethinkAnalyzeHelpCtrl),
  'app.thought-completed': screen(ThoughtComplete, ThoughtCompleteCtrl),
  'app.traps-completed': screen(ThoughtCompleteTraps, ThoughtCompleteCtrl),
  'app.reframe-completed': screen(ThoughtCompleteReframe, ThoughtCompleteCtrl),
  'app.evidence-completed': screen(ThoughtCompleteEvidence, EvidenceCompleteCtrl),
  'app.beliefs-completed': screen(ThoughtCompleteBeliefs, ThoughtCompleteCtrl),
  'app.contributingfactorscomplete': screen(ContributingFactorsComplete, ContributingFactorsCompleteCtrl),
  'app.textthoughts-journalreview': screen(JournalReview, TextThoughtsJournalReviewCtrl),
  'app.journal-record': screen(JournalRecord, JournalRecordCtrl),
  'app.rethink-record': screen(RethinkRecord, RethinkRecordCtrl),
  'app.rethink-replay': screen(RethinkReplay, RethinkReplayCtrl),
  'app.rethink-analyze': screen(RethinkAnalyze, RethinkRecordCtrl),
} satisfies Screens
