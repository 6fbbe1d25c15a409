import {type CSSProperties, useEffect, useRef} from 'react'
import {type CodeCameraProps, needsHttps, troubles} from './codeCamera'

export {type CameraTrouble, type CodeRead, needsHttps} from './codeCamera'

export function CodeCamera({isActive, ...told}: CodeCameraProps) {
  const video = useRef<HTMLVideoElement>(null)
  const latest = useRef(told)
  latest.current = told
  useEffect(() => {
    if (!isActive || !video.current) return
    if (globalThis.isSecureContext === false) return latest.current.onMissing({why: needsHttps})
    const closed = new AbortController()
    watch(video.current, closed.signal, read => latest.current.onRead(read)).catch(error => {
      if (closed.signal.aborted) return
      qxlog(`camera: ${error}`)
      latest.current.onMissing({why: troubles[error.name as keyof typeof troubles] ?? troubles.other})
    })
    return () => closed.abort()
  }, [isActive])
  return <video ref={video} muted playsInline aria-hidden style={picture} />
}

const picture: CSSProperties = {position: 'absolute', width: '100%', height: '100%', objectFit: 'cover'}

/** Between two looks: a slow phone draws the page meanwhile. */
const pause = 120

async function watch(video: HTMLVideoElement, closed: AbortSignal, onRead: CodeCameraProps['onRead']) {
  video.srcObject = await openCamera(closed)
  await video.play()
  // Only who scans needs the reader, a megabyte of it.
  const codesIn = await (await import('./reader')).loadReader()
  while (!closed.aborted) {
    const [read] = await codesIn(video)
    if (read && !closed.aborted) onRead(read)
    await new Promise(resolve => setTimeout(resolve, pause))
  }
}

async function openCamera(closed: AbortSignal) {
  if (!navigator.mediaDevices) throw new DOMException('no camera', 'NotFoundError')
  const camera = await navigator.mediaDevices.getUserMedia({
    video: {facingMode: 'environment', width: {ideal: 1280}, height: {ideal: 720}},
  })
  const stop = () => {
    for (const track of camera.getTracks()) track.stop()
  }
  if (closed.aborted) stop()
  else closed.addEventListener('abort', stop)
  return camera
}
