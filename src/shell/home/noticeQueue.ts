type Notice = {key: string; show: (onHidden: () => void) => void}

/** Notices at start come one after another, never two at once. */
export class NoticeQueue {
  private readonly notices: Notice[] = []

  add(notice: Notice) {
    this.notices.push(notice)
  }
  /** Shows the first one, and the next when that has gone. */
  showNext() {
    this.notices[0]?.show(() => {
      this.notices.shift()
      this.showNext()
    })
  }
}
