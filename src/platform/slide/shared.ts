import type {ViewProps} from 'react-native'

/** `up`: how far above its place it stands. */
export type SlideProps = ViewProps & {up: number}

/** Milliseconds. What was pressed must not slip away under the finger, so the way down begins late. */
export const motion = {up: 220, down: 160, wait: 120}
