/** A web page inside the app. It talks to the app by posting texts. */
export type WebFrameProps = {
  uri: string
  /** What a screen reader calls the page. */
  title: string
  /** Only from the place that the app has opened: a page that a link led to has nothing to say here. */
  onMessage?: (message: string) => void
  /** The page can't be reached. */
  onFailure?: () => void
  /** Run in the page whenever one has loaded. Not in a browser, which keeps pages of other places apart. */
  scriptAfterLoad?: string
}
