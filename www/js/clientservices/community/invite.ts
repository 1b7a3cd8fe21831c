import { service } from '../../foundation/reactive.ts'
import { escapeMarkup } from '../../helpers/escapeMarkup.ts'
import { menu } from '../../overlays/menu.ts'
import { messageApps } from '../../platform/messageApps.ts'
import { t, type TextKey } from '../../texts.ts'
import { OverlayService } from '../shell/overlayService.ts'
import type { Group } from './groups.ts'

/** Lets the member send others the code of a chat group. */
export function showInvite({ code = '' }: Pick<Group, 'code'>) {
  const overlays = service(OverlayService)
  const text = `${t('INVITE_TEXT')} ${code}.`
  const download = t('DOWNLOAD_TARNWICK')
  const orTell = async (hasOpened: Promise<boolean>, error: TextKey) => {
    if (!(await hasOpened)) void overlays.showAlert(t(error, { code: escapeMarkup(code) }))
  }
  const writeMail = () =>
    messageApps.writeMail({ subject: t('INVITE_EMAIL_SUBJECT'), body: `${text}\n\n${download}` })
  overlays.actionSheet.show({
    titleText: t('INVITE_TO_GROUP_TITLE'),
    cancelText: t('CANCEL'),
    ...menu([
      { text: t('INVITE_VIA_EMAIL'), run: () => orTell(writeMail(), 'INVITE_EMAIL_ERROR') },
      {
        text: t('INVITE_VIA_SMS'),
        run: () => orTell(messageApps.writeText(`${text} ${download}`), 'INVITE_SMS_ERROR'),
      },
    ]),
  })
}
