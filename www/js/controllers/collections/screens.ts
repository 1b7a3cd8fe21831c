import Collection from '../../../views/collections/collection.vue'
import Transcript from '../../../views/collections/transcript.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { CollectionCtrl } from './collectionCtrl.ts'
import { TranscriptCtrl } from './transcriptCtrl.ts'

export const screens = {
  'app.collection': screen(Collection, CollectionCtrl),
  'app.related-collection': screen(Collection, CollectionCtrl),
  'app.transcript': screen(Transcript, TranscriptCtrl),
} satisfies Screens
