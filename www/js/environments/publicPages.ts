/** Where members find the maker on the web, and the app in the stores. */
export const WEBSITE = 'https://www.tarnwick.example'
export const HELP_CENTER = 'https://help.tarnwick.example'
export const SUPPORT_MAILBOX = 'support@tarnwick.example'
/** For texts that are markup. */
export const SUPPORT_LINK = `<a href="mailto:${SUPPORT_MAILBOX}">${SUPPORT_MAILBOX}</a>`

export const STORE_PAGES = {
  ios: 'https://apps.apple.com/app/id0000000000',
  android: 'https://play.google.com/store/apps/details?id=example.tarnwick.app',
}
export const TERMS_OF_SERVICE = `${WEBSITE}/tos`
export const PRIVACY_POLICY = `${WEBSITE}/privacy-policy`
