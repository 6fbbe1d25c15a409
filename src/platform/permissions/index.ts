/** A browser saves into its own folder of downloads. */
export const mayAddToAlbum = async () => true
