import {useLayoutEffect} from 'react'

/** Fades away what the page showed while the app was loading. */
export function hideSplash() {
  const splash = document.getElementById('splash')
  if (!splash) return
  splash.style.opacity = '0'
  splash.addEventListener('transitionend', () => splash.remove(), {once: true})
}

/** For what stands once it is drawn: the very first picture already shows it. */
export const useSplashEnd = () => useLayoutEffect(hideSplash, [])
