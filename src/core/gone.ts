/** What was opened can't be used any more, because somebody else was first: to try again would change nothing. */
export class Gone extends Error {}
