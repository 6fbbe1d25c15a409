export type Size = {width: number; height: number}

/** Four bytes a pixel: red, green, blue and how opaque it is. */
export type Pixels = Size & {rgba: ArrayLike<number>}
