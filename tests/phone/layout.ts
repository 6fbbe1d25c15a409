/*
 * Computes where each view of the played phone stands, with Yoga as the layout engine. `layOut`
 * builds a tree of Yoga nodes beside the tree of views, copies the styles over, lets Yoga
 * calculate, and reads the results back as frames by tag. Texts have no size of their own, so Yoga
 * asks `measureText` for it through a callback while it calculates. The nodes are freed at the
 * end, and only plain frames leave.
 */
import Yoga, {
  Align,
  Direction,
  Display,
  Edge,
  Errata,
  FlexDirection,
  Gutter,
  Justify,
  MeasureMode,
  type Node,
  Overflow,
  PositionType,
  Wrap,
} from 'yoga-layout'
import type {View} from './phone'

/** Where a view stands in the window. */
export type Frame = {x: number; y: number; width: number; height: number; left: number; top: number}

/** What the system covers at a phone's upper and lower edge: its bar and its own buttons, or the strip for gestures. */
export type Bars = {top: number; bottom: number}

const config = Yoga.Config.create()
config.setErrata(Errata.All)
// Positions are rounded to thirds of a point, the pixels of a screen with scale 3.
config.setPointScaleFactor(3)

const words = {
  FlexDirection: {
    row: FlexDirection.Row,
    column: FlexDirection.Column,
    'row-reverse': FlexDirection.RowReverse,
    'column-reverse': FlexDirection.ColumnReverse,
  },
  JustifyContent: {
    'flex-start': Justify.FlexStart,
    center: Justify.Center,
    'flex-end': Justify.FlexEnd,
    'space-between': Justify.SpaceBetween,
    'space-around': Justify.SpaceAround,
    'space-evenly': Justify.SpaceEvenly,
  },
  FlexWrap: {nowrap: Wrap.NoWrap, wrap: Wrap.Wrap, 'wrap-reverse': Wrap.WrapReverse},
  Position: {absolute: PositionType.Absolute, relative: PositionType.Relative, static: PositionType.Static},
  Display: {none: Display.None, flex: Display.Flex, contents: Display.Contents},
  Overflow: {visible: Overflow.Visible, hidden: Overflow.Hidden, scroll: Overflow.Scroll},
}
const aligned = {
  auto: Align.Auto,
  'flex-start': Align.FlexStart,
  center: Align.Center,
  'flex-end': Align.FlexEnd,
  stretch: Align.Stretch,
  baseline: Align.Baseline,
  'space-between': Align.SpaceBetween,
  'space-around': Align.SpaceAround,
}
/**
 * The keys are endings of style names: the empty one gives `margin`, `Top` gives `marginTop`. Yoga
 * prefers the more specific edge, whatever the order of setting.
 */
const edges = {
  '': Edge.All,
  Horizontal: Edge.Horizontal,
  Vertical: Edge.Vertical,
  Top: Edge.Top,
  Right: Edge.Right,
  Bottom: Edge.Bottom,
  Left: Edge.Left,
  Start: Edge.Start,
  End: Edge.End,
}
const sides = {left: Edge.Left, right: Edge.Right, top: Edge.Top, bottom: Edge.Bottom, inset: Edge.All}
const lengths = ['flex', 'flexGrow', 'flexShrink', 'flexBasis', 'width', 'height', 'aspectRatio']
const limits = ['minWidth', 'minHeight', 'maxWidth', 'maxHeight']

function applyStyle(yoga: any, props: Record<string, any>) {
  const upper = (key: string) => `set${key[0]?.toUpperCase()}${key.slice(1)}`
  // Compared with null, not by truth, because a 0 such as `flexShrink: 0` has to be set too.
  for (const key of [...lengths, ...limits]) if (props[key] != null) yoga[upper(key)](props[key])
  const said = {...words, AlignItems: aligned, AlignSelf: aligned, AlignContent: aligned}
  for (const [name, meanings] of Object.entries(said)) {
    const word = props[`${name[0]?.toLowerCase()}${name.slice(1)}`]
    // `position` is the exception: `setPosition` is Yoga's setter for offsets such as `left`, used
    // further down.
    if (word) yoga[name === 'Position' ? 'setPositionType' : `set${name}`]((meanings as Record<string, unknown>)[word])
  }
  for (const [name, edge] of Object.entries(edges)) {
    if (props[`margin${name}`] != null) yoga.setMargin(edge, props[`margin${name}`])
    if (props[`padding${name}`] != null) yoga.setPadding(edge, props[`padding${name}`])
    if (props[`border${name}Width`] != null) yoga.setBorder(edge, props[`border${name}Width`])
  }
  for (const [key, edge] of Object.entries({...sides, start: Edge.Start, end: Edge.End}))
    if (props[key] != null) yoga.setPosition(edge, props[key])
  if (props.gap != null) yoga.setGap(Gutter.All, props.gap)
  if (props.rowGap != null) yoga.setGap(Gutter.Row, props.rowGap)
  if (props.columnGap != null) yoga.setGap(Gutter.Column, props.columnGap)
}

/**
 * Widths are shares of the font size. At size 14, 布A1 takes 14 + 9.24 + 7.84 = 31.08.
 */
const widthOf = (sign: string) =>
  /[\u1100-\u115f\u2e80-\ua4cf\uac00-\ud7a3\uf900-\ufaff\ufe30-\ufe6f\uff00-\uff60\uffe0-\uffe6]/.test(sign)
    ? 1
    : /[A-Z%@]/.test(sign)
      ? 0.66
      : /[ .,:;'|!il()/]/.test(sign)
        ? 0.28
        : 0.56

type Run = {text?: string; box?: View; fontSize: number; lineHeight?: number}

/**
 * Flattens nested texts into runs that inherit size and line height. An unset size times the scale
 * is NaN, so the inherited one is taken; that one is scaled already and isn't multiplied again.
 * Any other view within a text becomes a box in the line.
 */
function runsOf({type, props, children}: View, scale: number, own: Omit<Run, 'text'> = {fontSize: 14 * scale}): Run[] {
  if (type === 'RCTRawText') return [{...own, text: props.text}]
  if (!/^RCT(Virtual)?Text$/.test(type)) return [{...own, box: {type, props, children} as View}]
  const fontSize = props.fontSize * scale || own.fontSize
  const lineHeight = props.lineHeight * scale || own.lineHeight
  return children.flatMap(child => runsOf(child, scale, {fontSize, lineHeight}))
}

/** Only the widths of letters are estimated. */
function measureText(view: View, room: number, scale: number) {
  let [x, widest, lines, height] = [0, 0, 1, 0]
  const wrap = (at: number) => {
    widest = Math.max(widest, x)
    x = at
    lines++
  }
  for (const {text = '', box, fontSize, lineHeight = fontSize * 1.17} of runsOf(view, scale)) {
    height = Math.max(height, lineHeight, Number(box?.props.height) || 0)
    x += Number(box?.props.width) || 0
    // Breaks are possible after a space, a hyphen or a newline, and on both sides of a Chinese
    // character. A Latin word stays whole.
    for (const word of text.split(/(?<=[ \n-])|(?=[\u2e80-\uffef])|(?<=[\u2e80-\uffef])/)) {
      const width = [...word.replace('\n', '')].reduce((sum, sign) => sum + widthOf(sign) * fontSize, 0)
      if (x > 0 && x + width > room + 0.5) wrap(0)
      x += width
      // Cuts a word that is longer than a line: with room for 100, a width of 250 becomes 150 and
      // then 50, two lines more. The second condition keeps the loop from running forever when
      // there is no room at all.
      while (x > room + 0.5 && room > fontSize) wrap(x - room)
      if (word.endsWith('\n')) wrap(0)
    }
  }
  const shown = Math.min(lines, view.props.numberOfLines || lines)
  // All lines count as high as the tallest run.
  return {width: Math.min(Math.max(widest, x), room), height: shown * height}
}

/** Places all views as React Native does, with its own layout engine. Answers their frames by their tags. */
export function layOut(roots: View[], size: {width: number; height: number}, bars: Bars, textScale: number) {
  const made: [View, Node][] = []
  function build(view: View): Node {
    const {type, props, children} = view
    const yoga = Yoga.Node.createWithConfig(config)
    made.push([view, yoga])
    applyStyle(yoga, props)
    if (type === 'RNSScreen') {
      yoga.setPositionType(PositionType.Absolute)
      yoga.setWidth(size.width)
      yoga.setHeight(size.height)
    }
    if (type === 'RNSScreenStackHeaderConfig') yoga.setPositionType(PositionType.Absolute)
    else if (type === 'RNCSafeAreaView')
      for (const [side, edge] of [['top', Edge.Top] as const, ['bottom', Edge.Bottom] as const])
        yoga.setPadding(edge, props.edges?.[side] === 'off' ? 0 : bars[side])
    else if (type === 'RCTText')
      yoga.setMeasureFunc((room, mode) => {
        const text = measureText(view, mode === MeasureMode.Undefined ? Number.POSITIVE_INFINITY : room, textScale)
        // Rounded up to the next third, 31.08 to 31.33, so that rounding never leaves a text less
        // room than it needs and makes it wrap.
        return {width: mode === MeasureMode.Exactly ? room : Math.ceil(text.width * 3) / 3, height: text.height}
      })
    else if (/TextInput/.test(type))
      yoga.setMeasureFunc((room, mode) => ({
        width: mode === MeasureMode.Undefined ? 100 : room,
        height: props.lineHeight ?? (props.fontSize ?? 14) * 1.35,
      }))
    // Yoga allows no children in a node with a measure function. Views inside these types get no
    // node, and so no frame.
    if (!/^(RCTText|RNSVGSvg.*|RNSScreenStackHeaderConfig|.*TextInput.*)$/.test(type))
      for (const [place, child] of children.entries()) yoga.insertChild(build(child), place)
    return yoga
  }
  const root = Yoga.Node.createWithConfig(config)
  root.setWidth(size.width)
  root.setHeight(size.height)
  for (const [place, view] of roots.entries()) root.insertChild(build(view), place)
  root.calculateLayout(size.width, size.height, Direction.LTR)

  const frames = new Map<number, Frame>()
  const nodes = new Map(made)
  // Yoga's positions are relative to the parent, so the offsets are summed on the way down: a
  // child at 8 in a parent at 16 has `x` 8 and `left` 24.
  function read(view: View, left: number, top: number) {
    const place = nodes.get(view)?.getComputedLayout()
    if (!place) return
    const {left: x, top: y, width, height} = place
    frames.set(view.tag, {x, y, width, height, left: left + x, top: top + y})
    for (const child of view.children) read(child, left + x, top + y)
  }
  for (const view of roots) read(view, 0, 0)
  // Yoga's nodes lie outside the reach of garbage collection. They are freed only after `read` has
  // taken its numbers from them.
  root.freeRecursive()
  return frames
}
