/** Where a paged list stands. */
export enum RefreshState {
  /** The next page may be asked for. */
  Idle = 0,
  HeaderRefreshing = 1,
  FooterRefreshing = 2,
  NoMoreData = 3,
  Failure = 4,
}
