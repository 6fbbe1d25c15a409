export type Size = {width: number; height: number}

/** Four bytes a pixel: red, green, blue and how opaque it is. */
export type Pixels = Size & {rgba: ArrayLike<number>}

/** As large as fits, in the picture's own shape. */
export function fitted(picture: Size, most: Size): Size {
  const scale = Math.min(most.width / picture.width, most.height / picture.height)
  const side = (length: number) => Math.max(1, Math.round(length * scale))
  return {width: side(picture.width), height: side(picture.height)}
}
