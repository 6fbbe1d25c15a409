/** Draws a page of the server as a JPEG, and answers its address; nothing where this device draws none. */
export type PictureOfHtml = (html: string, size: {width: number; height: number}) => Promise<string | undefined>
