export type UpdateOptions = {
  lookFor: 'onResume'
  install: 'onNextRestart'
  /** Says which published code this build takes. */
  deploymentKey: string
}
