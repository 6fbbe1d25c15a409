import type {Operations} from '../../operation'
import {materialOperations} from './materials'
import {stockOperations} from './stock'
import {styleOperations} from './styles'

export const materialArea = [styleOperations, materialOperations, stockOperations] satisfies Operations[]
