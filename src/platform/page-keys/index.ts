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

const inTheMiddle = () => scrollerAround(document.elementFromPoint(innerWidth / 2, innerHeight / 2))

const takesKeys = (element: Element | null) => !!element?.closest('input, textarea, select, [role=slider]')

/** A browser scrolls what was clicked into last. Before that the keys for it mean what stands in the middle. */
function pressed(event: KeyboardEvent) {
  const way = ways[event.key]
  const {activeElement: focused} = document
  if (!way || event.defaultPrevented || event.ctrlKey || event.metaKey || event.altKey || event.shiftKey) return
  if (takesKeys(focused) || scrollerAround(focused)) return
  const page = inTheMiddle()
  page?.scrollBy({top: way(page)})
}

/** On a wide screen the mouse often rests beside the page, or over its header. */
function turned({target, deltaY, deltaMode, ctrlKey, defaultPrevented}: WheelEvent) {
  if (defaultPrevented || ctrlKey || scrollerAround(target as Element)) return
  // Some browsers count lines.
  inTheMiddle()?.scrollBy({top: deltaMode ? deltaY * 20 : deltaY})
}

export function followPageKeys() {
  window.addEventListener('keydown', pressed)
  window.addEventListener('wheel', turned, {passive: true})
  return () => {
    window.removeEventListener('keydown', pressed)
    window.removeEventListener('wheel', turned)
  }
}
