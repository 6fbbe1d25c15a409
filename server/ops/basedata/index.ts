/*
 * Gathers the operations on dictionaries, processes and size groups into one list.
 */
import type {Operations} from '../../request/operation'
import {dictionaryOperations} from './dictionaries'
import {processOperations} from './processes'
import {sizeGroupOperations} from './sizeGroups'

export const basedataArea = [dictionaryOperations, processOperations, sizeGroupOperations] satisfies Operations[]
