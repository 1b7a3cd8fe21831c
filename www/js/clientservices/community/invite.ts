import { service } from '../../foundation/reactive.ts'
import { menu } from '../../overlays/menu.ts'
import { browser } from '../../platform/browser.ts'
import { t } from '../../texts.ts'
import { OverlayService } from '../shell/overlayService.ts'
import type { Group } from './groups.ts'

/** Lets the member send others the code of a chat group. */
export function showInvite({ code = '' }: Pick<Group, 'code'>) {
  const text = `${t('INVITE_TEXT')} ${code}.`
  const download = t('DOWNLOAD_TARNWICK')
  const write = (address: string, fields: Record<string, string>) => {
    const query = Object.entries(fields).map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
    browser.openOutside(`${address}?${query.join('&')}`)
  }
  service(OverlayService).actionSheet.show({
    titleText: t('INVITE_TO_GROUP_TITLE'),
    cancelText: t('CANCEL'),
    ...menu([
      {
        text: t('INVITE_VIA_EMAIL'),
        run: () => write('mailto:', { subject: t('INVITE_EMAIL_SUBJECT'), body: `${text}\n\n${download}` }),
      },
      { text: t('INVITE_VIA_SMS'), run: () => write('sms:', { body: `${text} ${download}` }) },
    ]),
  })
}
