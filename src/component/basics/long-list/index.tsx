import {Children, type Key, type ReactElement, type ReactNode, useRef} from 'react'
import {Platform, type StyleProp, View, type ViewStyle} from 'react-native'

/** React Native's types do not know what a browser offers. */
const block = {display: 'block'} as unknown as ViewStyle
/** Until it has been seen, a row is taken to be 44 points high. */
const drawnInSight = (rows: number) =>
  ({contentVisibility: 'auto', containIntrinsicSize: `auto ${44 * rows}px`}) as unknown as ViewStyle
const row = drawnInSight(1)

const most = 12

type Props = {children: ReactNode; style?: StyleProp<ViewStyle>}

/**
 * Holds many rows, one under the other, that are typed into. In a flexbox a browser lays out all of them anew with
 * every key, in a block only the row that has changed; and it draws only those in sight. Margins between the rows would
 * fall together: pad them instead.
 */
export const LongList = (props: Props) =>
  Platform.OS === 'web' ? <Bundled {...props} /> : <View style={props.style}>{props.children}</View>

/** With every key a browser looks at each part of the page that might be in sight: twelve rows are one. */
function Bundled({children, style}: Props) {
  const bundles = useBundles(Children.toArray(children) as ReactElement[])
  return (
    <View style={[block, style]}>
      {bundles.map(({id, rows}) => (
        <View key={id} style={[block, drawnInSight(rows.length)]}>
          {rows.map(content => (
            <View key={content.key} style={row}>
              {content}
            </View>
          ))}
        </View>
      ))}
    </View>
  )
}

type Bundle = {id: number; rows: ReactElement[]}

/** A row stays in its bundle when others go: in another one it would be a new row, without the cursor. */
function useBundles(rows: ReactElement[]): Bundle[] {
  const before = useRef({of: new Map<Key | null, number>(), last: 0})
  const of = new Map<Key | null, number>()
  let {last} = before.current
  const bundles = new Map<number, Bundle>()
  let bundle: Bundle | undefined
  for (const row of rows) {
    const known = before.current.of.get(row.key)
    if (!bundle || known !== bundle.id) {
      const isFirst = known !== undefined && !bundles.has(known)
      if (isFirst || !bundle || bundle.rows.length >= most) {
        bundle = {id: isFirst ? known : ++last, rows: []}
        bundles.set(bundle.id, bundle)
      }
    }
    bundle.rows.push(row)
    of.set(row.key, bundle.id)
  }
  before.current = {of, last}
  return [...bundles.values()]
}
