import {observer} from 'mobx-react-lite'
import {createContext, type ReactNode, type RefObject, useContext, useEffect, useRef, useState} from 'react'
import {
  ScrollView,
  type ScrollViewInstance,
  StyleSheet,
  useWindowDimensions,
  View,
  type ViewInstance,
} from 'react-native'
import {ScanCamera} from './camera'
import type {ScanStore} from './scanStore'

type Row = RefObject<ViewInstance | null>
type Show = (row: Row) => void
const Shown = createContext<Show>(() => {})

/** For a row of a `ScanFrame`: while it is the one that was just read, it is seen whole. */
export function useInSight(isRead: boolean) {
  const row = useRef<ViewInstance>(null)
  const show = useContext(Shown)
  useEffect(() => {
    if (isRead) show(row)
  }, [isRead, show])
  return row
}

type Props = {
  scan: ScanStore
  /** Stands over the camera, with the way back. */
  title?: string
  /** What was read. Without it the camera has all the room. */
  children?: ReactNode
  /** Stays in sight below that. */
  foot?: ReactNode
}

/**
 * The camera above what it has read; on a phone that lies on its side, beside it. On a small one it gives way until the
 * newest row is seen whole.
 */
export const ScanFrame = observer(({scan, title, children, foot}: Props) => {
  const {width, height} = useWindowDimensions()
  const isBeside = !!children && height < 500 && width > 1.2 * height
  const list = useRef<ScrollViewInstance>(null)
  const content = useRef<ViewInstance>(null)
  const visible = useRef(0)
  const shown = useRef<Row>(null)
  /** By a hand, since then: who looks for a bundle isn't led away from it. */
  const isMoved = useRef(false)
  const [newest, setNewest] = useState({top: 0, end: 0})
  function measure() {
    const row = shown.current?.current
    // Its answer has come late, and has put it among the others.
    if (!row) return setNewest(seen => (seen.top ? {top: 0, end: 2 * (seen.end - seen.top)} : seen))
    content.current?.measureInWindow((_x, start) =>
      row.measureInWindow((_x, y, _width, height) => setNewest({top: y - start, end: y - start + height})),
    )
  }
  const [show] = useState(
    (): Show => row => {
      shown.current = row
      isMoved.current = false
      measure()
    },
  )
  const {top, end} = newest
  function follow() {
    if (end) list.current?.scrollTo({y: Math.min(top, Math.max(0, end - visible.current)), animated: false})
  }
  useEffect(follow, [newest])
  const isAnswered = !scan.openCount
  useEffect(() => {
    if (isAnswered && !isMoved.current) measure()
  }, [isAnswered])
  const move = () => {
    isMoved.current = true
  }
  return (
    <Shown value={show}>
      <View style={[{flex: 1}, isBeside && styles.besideCamera]}>
        <ScanCamera scan={scan} title={title} style={isBeside ? styles.beside : !children && {flexGrow: 1}} />
        {!!children && (
          <ScrollView
            ref={list}
            onTouchStart={move}
            {...{onWheel: move}}
            onLayout={({nativeEvent}) => {
              visible.current = nativeEvent.layout.height
              follow()
            }}
            // A row far below is scrolled to: the camera needn't give way to those above.
            style={{flexGrow: 1, flexShrink: 1, flexBasis: Math.min(end, 2 * (end - top))}}
            contentContainerStyle={{paddingBottom: 8}}
          >
            <View ref={content}>{children}</View>
          </ScrollView>
        )}
        {foot}
      </View>
    </Shown>
  )
})

const cameraWidth = '45%'

const styles = StyleSheet.create({
  besideCamera: {paddingLeft: cameraWidth},
  beside: {position: 'absolute', left: 0, top: 0, bottom: 0, width: cameraWidth},
})
