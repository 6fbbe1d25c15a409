import type {LocalFile} from '@/platform/transfer'

/** A browser makes no copies. */
export function dropCopies(_pictures: LocalFile[]) {}
