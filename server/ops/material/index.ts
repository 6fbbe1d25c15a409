/*
 * Gathers the operations for styles and for materials into one list.
 */
import type {Operations} from '../../request/operation'
import {materialOperations} from './materials'
import {styleOperations} from './styles'

export const materialArea = [styleOperations, materialOperations] satisfies Operations[]
