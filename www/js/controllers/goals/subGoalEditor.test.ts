import { beforeEach, expect, it } from 'vitest'
import { nextTick } from 'vue'
import { forgetServices } from '../../foundation/reactive.ts'
import { createModalInstance } from '../../foundation/modalCtrl.ts'
import { SubGoalCreateCtrl, type StepToWrite } from './subGoalCreateCtrl.ts'
import type { StepDraft } from './subGoalEditorCtrl.ts'

beforeEach(forgetServices)

function open(step?: StepDraft) {
  const instance = createModalInstance<StepToWrite, StepDraft>({ goal: 'Feel better', step }, () => {})
  return { editor: new SubGoalCreateCtrl(instance), result: instance.result }
}

it('is done with a new step once that has a title and a difficulty', async () => {
  const { editor, result } = open()
  expect(editor.suggestions).toHaveLength(12)
  editor.type('C')
  editor.difficulty = 3
  expect([editor.hasTitle, editor.canBeDone, editor.error]).toEqual([false, false, undefined])
  editor.type('x'.repeat(513))
  expect([editor.canBeDone, editor.error]).toEqual([false, 'CHALLENGE_STEP_TITLE_MAX_LENGTH_ERROR'])
  editor.type('')
  expect(editor.error).toBe('CHALLENGE_STEP_TITLE_REQUIRED_ERROR')
  editor.pick('Call Sam')
  expect(editor.suggestions).toEqual([])
  editor.done()
  expect(await result).toEqual({ title: 'Call Sam', difficulty: 3 })
})

it('goes on with a new step that was begun, until it is done', async () => {
  const first = open()
  first.editor.type('Call S')
  await nextTick()
  const { editor } = open()
  expect([editor.title, open({ title: 'Walk', difficulty: 2 }).editor.title]).toEqual(['Call S', 'Walk'])
  editor.difficulty = 3
  await nextTick()
  editor.done()
  expect(open().editor.title).toBe('')
})

it.each([
  ['nothing has changed', { title: 'Call Sam', difficulty: 4 }, {}, false],
  ['it is harder', { title: 'Call Sam', difficulty: 4 }, { difficulty: 6 }, true],
  ['it is called differently', { title: 'Call Sam', difficulty: 4 }, { title: 'Call Priya' }, true],
  ['nobody has said how hard it is', { title: 'Call Sam', difficulty: -1 }, { title: 'Call Priya' }, false],
])('tells whether a given step can be saved: %s', (_, step, changes, canBeDone) => {
  const { editor } = open(step)
  Object.assign(editor, changes)
  expect(editor.canBeDone).toBe(canBeDone)
})
