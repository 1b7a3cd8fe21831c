import { DatetimePicker as plugin, ErrorCode } from '@capawesome-team/capacitor-datetime-picker'
import dayjs from 'dayjs'
import { reportCaught } from '../foundation/errors.ts'
import { t } from '../texts.ts'
import { pickInDialog } from './dateTimeDialog.ts'
import { onPhone } from './phone.ts'

export interface PickerOptions {
  mode: 'date' | 'time' | 'datetime'
  /** What it shows first. */
  value: Date
  min?: Date
  max?: Date
  /** It could not open or broke down, which is not the member's doing. */
  onFailure?: () => void
}

export interface DateTimePicker {
  /** The picked moment; `undefined` when the member closes the picker, or has one open already. */
  pick(options: PickerOptions): Promise<Date | undefined>
}

let isOpen = false

export const dateTimePicker: DateTimePicker = {
  async pick(options) {
    if (isOpen) return undefined
    isOpen = true
    try {
      return await (onPhone ? pickOnPhone(options) : pickInDialog(options))
    } finally {
      isOpen = false
    }
  },
}

async function pickOnPhone({ mode, value, min, max, onFailure }: PickerOptions) {
  const toText = (date?: Date) => date && dayjs(date).format('YYYY-MM-DDTHH:mm')
  try {
    const picked = await plugin.present({
      mode,
      format: "yyyy-MM-dd'T'HH:mm",
      value: toText(value),
      min: toText(min),
      max: toText(max),
      cancelButtonText: t('CANCEL'),
      doneButtonText: t('CONFIRM'),
    })
    return new Date(withLatinDigits(picked.value))
  } catch (error) {
    const { code } = error as { code?: string }
    if (code !== ErrorCode.canceled && code !== ErrorCode.dismissed) {
      reportCaught(error, 'The date and time picker failed')
      onFailure?.()
    }
  }
}

/** Android answers in the digits of its own language, which no date can be read from. */
function withLatinDigits(text: string) {
  const isDigit = (code: number) => /\p{Nd}/u.test(String.fromCharCode(code))
  return text.replace(/\p{Nd}/gu, (digit) => {
    const code = digit.charCodeAt(0)
    // Every script has its ten in a row.
    let zero = code
    while (isDigit(zero - 1)) zero--
    return String(code - zero)
  })
}
