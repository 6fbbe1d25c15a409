import {ScrollView, type ScrollViewProps} from 'react-native'

type Props = ScrollViewProps & {
  /** What stays free between the field and the keyboard. */
  bottomOffset?: number
}

/** Scrolls the focused field clear of the keyboard; a browser does so by itself. */
export const KeyboardScroll = ({bottomOffset, ...props}: Props) => <ScrollView {...props} />
