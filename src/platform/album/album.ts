/**
 * Saves a picture, given by its web address or its place on this device, where the user's photos are. Answers false
 * when the user has just refused.
 */
export type SaveToAlbum = (address: string, name: string) => Promise<boolean>
