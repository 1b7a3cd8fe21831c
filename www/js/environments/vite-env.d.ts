/** Set from outside for a build; `scripts/` sets the first. */
interface ImportMetaEnv {
  readonly SERVER_HOST: string
  readonly SERVER_PORT: number
  readonly CONTENT_PORT: number
  readonly VITE_BUILD_ENV?: string
  readonly VITE_BRIGHTCOVE_ACCOUNT_ID?: string
  readonly VITE_BRIGHTCOVE_POLICY_KEY?: string
  readonly VITE_ROLLBAR_ENABLED?: string
  readonly VITE_ROLLBAR_TOKEN?: string
  readonly VITE_ROLLBAR_CODE_VERSION?: string
}
