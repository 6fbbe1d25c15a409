const ways: Record<string, (page: Element) => number> = {
  PageDown: page => page.clientHeight * 0.9,
  PageUp: page => page.clientHeight * -0.9,
  End: page => page.scrollHeight,
  Home: page => -page.scrollHeight,
}

function scrollerAround(element: Element | null) {
  for (let at = element; at; at = at.parentElement)
    if (at.scrollHeight > at.clientHeight + 1 && /auto|scroll/.test(getComputedStyle(at).overflowY)) return at
}

const takesKeys = (element: Element | null) => !!element?.closest('input, textarea, select, [role=slider]')

/** A browser scrolls what was clicked into last. Before that the keys for it mean what stands in the middle. */
function pressed(event: KeyboardEvent) {
  const way = ways[event.key]
  const {activeElement: focused} = document
  if (!way || event.defaultPrevented || event.ctrlKey || event.metaKey || event.altKey || event.shiftKey) return
  if (takesKeys(focused) || scrollerAround(focused)) return
  const page = scrollerAround(document.elementFromPoint(innerWidth / 2, innerHeight / 2))
  page?.scrollBy({top: way(page)})
}

export function followPageKeys() {
  window.addEventListener('keydown', pressed)
  return () => window.removeEventListener('keydown', pressed)
}
