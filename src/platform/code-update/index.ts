import type {ComponentType} from 'react'

type UpdateOptions = {
  lookFor: 'onResume'
  install: 'onNextRestart'
  /** Says which published code this build takes. */
  deploymentKey: string
}

/**
 * The place for a service that renews the app's code over the air. There is none yet: a new version is a new package.
 * Whoever adds one must have it refuse code that the app's maker has not signed.
 */
export const withCodeUpdate = (App: ComponentType, _options: UpdateOptions) => App
