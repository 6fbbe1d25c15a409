// Tells the app what to write above the page.
const app =
  window.ReactNativeWebView ?? (parent === window ? undefined : {postMessage: text => parent.postMessage(text, '*')})
app?.postMessage(JSON.stringify({eventType: 'setPageTitle', data: document.title}))
