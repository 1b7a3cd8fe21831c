import type { ScreenChange, ScreenChangeStart } from './router/change.ts'

/**
 * The application-wide events with their payloads. `event:` tells what happened, `request:` asks for something.
 * Those that belong to one service are declared beside it.
 */
export interface AppEvents {
  /** The server has accepted a sign-in or a sign-up. What there was of an earlier session ends first. */
  'event:sessionStarts': undefined
  /** The session is over, unless a sign-in was refused. */
  'event:loginRequired':
    | {
        attemptedLogin?: boolean
        showDataDisclaimer?: boolean
        /** The server has ended the session. Nobody has asked for it, and changes may still be on their way. */
        isExpired?: boolean
        /** The member may come back, though the session ends: what the server does not have yet waits for them. */
        sparesUnsent?: boolean
      }
    | undefined
  /** The member has been forgotten. What waited for their answer closes. */
  'event:signedOut': undefined
  /** The last screen of the member has gone, too. */
  'event:signOutDone': undefined
  /** A user context has been handed out to every service. */
  'event:userContextInitialized': { creatingAccount: boolean }
  /** No answer came, or the server refused: the services keep what they hold. */
  'event:userContextInitFailed': undefined
  /** Something has changed on the server: the user context is to be fetched anew. */
  'event:userContextRefreshRequest': undefined
  /** The member has left an organisation, and with it the right to stay signed in. */
  'event:orgDisconnected': undefined
  /** The member has just connected to a coach. */
  'event:connectedToCoach': undefined
  'event:careTeamChange': undefined
  /** The app has lost its network, and has kept what the video rooms noted. */
  'event:gone-offline': undefined
  /** The app has left the screen, or the screen is locked. */
  'event:appPaused': undefined
  'event:appResumed': undefined
  /** Runs the steps of a return to the app. */
  'event:webResume': undefined
  /** The screen reader was switched on or off while the app was away. */
  'event:accessibilityModeSwitched': undefined
  /** The member is to enrol for sign-in codes by SMS. */
  'event:accountSMSPrompt': undefined
  /** A screen change is about to start and can be refused. */
  'event:screenChangeStart': ScreenChangeStart
  'event:screenChanged': ScreenChange
  'keyboard:keyboardWillShow': undefined
  'keyboard:keyboardWillHide': undefined
  'keyboard:keyboardDidHide': undefined
  /** The Home tab was tapped on the Home screen. */
  'event:todayTapped': undefined
  /** A link or push brings something for the hope board. */
  'event:addToHopeBoard': { url: string; contentType: string }
}
