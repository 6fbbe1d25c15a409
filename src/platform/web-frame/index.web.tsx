import {useEffect, useRef, useState} from 'react'
import {ActivityIndicator, StyleSheet, View} from 'react-native'
import type {WebFrameProps} from './webFrame'

export type {WebFrameProps} from './webFrame'

export function WebFrame({uri, title, onMessage, onFailure}: WebFrameProps) {
  const [isLoading, setLoading] = useState(true)
  const frame = useRef<HTMLIFrameElement>(null)
  const latest = useRef({onMessage, onFailure})
  latest.current = {onMessage, onFailure}
  useEffect(() => {
    const opened = new URL(uri, location.href).origin
    function receive({source, origin, data}: MessageEvent) {
      const isOwn = source === frame.current?.contentWindow && origin === opened
      if (isOwn && typeof data === 'string') latest.current.onMessage?.(data)
    }
    window.addEventListener('message', receive)
    return () => window.removeEventListener('message', receive)
  }, [uri])
  // A frame tells nobody that its page has not come.
  useEffect(() => {
    const fail = () => latest.current.onFailure?.()
    // Of other places only that they have answered is known.
    fetch(uri, {method: 'HEAD', mode: 'no-cors'}).then(({ok, type}) => ok || type === 'opaque' || fail(), fail)
  }, [uri])
  return (
    <View style={{flex: 1}}>
      <iframe
        ref={frame}
        title={title}
        src={uri}
        onLoad={() => setLoading(false)}
        style={{flex: 1, border: 0, width: '100%'}}
      />
      {isLoading && <ActivityIndicator color="#999999" style={StyleSheet.absoluteFill} />}
    </View>
  )
}
