import dayjs from 'dayjs'
import { watch } from 'vue'
import '../../css/dateTimeDialog.css'
import { BACK_PRIORITY, onBackButton } from '../foundation/backButton.ts'
import { once } from '../foundation/events.ts'
import { topLayer } from '../foundation/layers.ts'
import { t, type TextKey } from '../texts.ts'
import type { PickerOptions } from './dateTimePicker.ts'

const fields = {
  date: { type: 'date', format: 'YYYY-MM-DD', label: 'PICK_DATE' },
  time: { type: 'time', format: 'HH:mm', label: 'PICK_TIME' },
  datetime: { type: 'datetime-local', format: 'YYYY-MM-DDTHH:mm', label: 'PICK_DATE_AND_TIME' },
} as const

/** Browsers have a picker only as part of a field, so the field gets a small dialog around it. */
export function pickInDialog({ mode, value, min, max }: PickerOptions): Promise<Date | undefined> {
  const { type, format, label } = fields[mode]
  const toText = (date?: Date) => (date ? dayjs(date).format(format) : '')

  const field = document.createElement('input')
  Object.assign(field, { type, required: true, value: toText(value), min: toText(min), max: toText(max) })
  const caption = document.createElement('label')
  caption.append(t(label), field)

  const dialog = document.createElement('dialog')
  const cancel = button('CANCEL', 'p-button button-outline')
  // Not one that submits: the Enter key would choose it.
  cancel.type = 'button'
  cancel.onclick = () => dialog.close()
  const form = document.createElement('form')
  form.method = 'dialog'
  form.append(caption, cancel, button('CONFIRM', 'p-button'))

  dialog.className = 'date-time-dialog surface'
  dialog.append(form)
  document.body.append(dialog)
  dialog.showModal()
  const close = () => dialog.close()
  const layer = topLayer()
  const endings = [
    onBackButton(BACK_PRIORITY.modalPopup, close),
    once('event:signedOut', close),
    // The browser keeps it above everything: what opens now, such as the passcode lock, would be dead below it.
    watch(topLayer, (top) => top > layer && close()),
  ]

  return new Promise((resolve) => {
    dialog.onclose = () => {
      for (const end of endings) end()
      dialog.remove()
      const day = mode === 'time' ? dayjs(value).format('YYYY-MM-DDT') : ''
      resolve(dialog.returnValue === 'CONFIRM' ? dayjs(day + field.value).toDate() : undefined)
    }
  })
}

function button(text: TextKey, className: string) {
  const element = document.createElement('button')
  element.className = className
  element.value = text
  element.textContent = t(text)
  return element
}
