import type {CoverProps} from './cover'

/** A phone hands cards to other apps, which draw them themselves. */
export const Cover = (_props: CoverProps) => null
