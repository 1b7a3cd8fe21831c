/*
 * Joins the sample's component and its controller through `modal`.
 */
import { modal } from '../../js/overlays/modal.ts'
import EditorSample from './editorSample.vue'
import { EditorSampleCtrl } from './editorSampleCtrl.ts'

export const editorSample = modal(EditorSample, EditorSampleCtrl)
