/**
 * Whether one works with a mouse here. An ordinary one has no way sideways: what is wider than its place then shows a
 * scrollbar.
 */
export const hasMouse = !!globalThis.matchMedia?.('(hover: hover) and (pointer: fine)').matches
