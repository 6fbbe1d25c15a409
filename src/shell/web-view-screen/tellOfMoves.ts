/** Run in the page: it then tells the app of every move within its own history. */
export const tellOfMoves = `(() => {
  const tell = () => window.ReactNativeWebView.postMessage('navigationStateChange')
  for (const name of ['pushState', 'replaceState']) {
    const move = history[name]
    history[name] = function (...place) {
      const result = move.apply(this, place)
      tell()
      return result
    }
  }
  addEventListener('popstate', tell)
})()
true`
