/*
 * Gathers the operations for the organisation, partners and roles into one array.
 */
import type {Operations} from '../../request/operation'
import {organisationOperations} from './organisation'
import {partnerOperations} from './partners'
import {roleOperations} from './roles'

export const partnerArea = [organisationOperations, partnerOperations, roleOperations] satisfies Operations[]
