import {useSyncExternalStore} from 'react'

const probeSize = 100
const listeners = new Set<() => void>()
let scale = 1
let probe: HTMLElement | undefined

/** No browser says how large its user has texts drawn: a text of known size that nobody sees does. */
function measured() {
  if (!probe) {
    probe = document.createElement('span')
    probe.textContent = '一'
    probe.ariaHidden = 'true'
    probe.style.cssText = `position:absolute;left:-999px;top:0;visibility:hidden;font:${probeSize}px/1 sans-serif`
    document.body.append(probe)
    if (globalThis.ResizeObserver)
      new ResizeObserver(() => {
        const before = scale
        if (measured() !== before) for (const hear of listeners) hear()
      }).observe(probe)
  }
  scale = probe.offsetWidth / probeSize || 1
  return scale
}

function listen(hear: () => void) {
  listeners.add(hear)
  return () => void listeners.delete(hear)
}

const known = () => (probe ? scale : measured())

/** By how much the user has all texts drawn larger than they were designed. */
export const useTextScale = () => useSyncExternalStore(listen, known)
