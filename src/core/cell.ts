/** One colour and size of a style, as quantities are kept by it. */
export const cellKey = (colorId?: number | string | null, sizeId?: number | string | null) => `${colorId}_${sizeId}`
