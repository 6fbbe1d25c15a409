import type {Tone} from '@/component/basics/tag'

/** Nothing, some, or all of it has come. */
export const stateTones: readonly Tone[] = ['waiting', 'running', 'off']
