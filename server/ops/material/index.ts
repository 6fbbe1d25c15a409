import type {Operations} from '../../operation'
import {styleOperations} from './styles'

export const materialArea: Operations[] = [styleOperations]
