import {autorun} from 'mobx'
import {Observer} from 'mobx-react-lite'
import {type RefObject, useLayoutEffect, useRef, useState} from 'react'
import {Platform, type TextInstance} from 'react-native'
import {Txt, type TxtProps} from '@/component/basics/txt'
import {useOneLine} from '@/platform/one-line'

type Props = Omit<TxtProps, 'ref'> & {
  ref?: RefObject<TextInstance | null>
  /** Reads what it shows. Give the same function again as long as it reads the same. */
  read: () => string | number
}

/** In a browser the text is written into the page as soon as it changes: drawing it by React takes ten times as long. */
function WrittenText({read, ref, ...rest}: Props) {
  const own = useRef<TextInstance>(null)
  const text = ref ?? own
  const [first] = useState(read)
  useLayoutEffect(
    () =>
      autorun(() => {
        const element = text.current as unknown as HTMLElement
        const [node, now] = [element.firstChild, String(read())]
        if (node) node.nodeValue = now
        else element.textContent = now
      }),
    [read, text],
  )
  return (
    <Txt {...rest} ref={text}>
      {first}
    </Txt>
  )
}

const DrawnText = ({read, ...rest}: Props) => <Observer>{() => <Txt {...rest}>{read()}</Txt>}</Observer>

/** A text that changes with every key. */
export const LiveText = Platform.OS === 'web' ? WrittenText : DrawnText

/** The same on a button: it never breaks, and gets smaller where it has too little room. */
export const LiveLine = (props: Props) => <LiveText {...useOneLine()} {...props} />
