/*
 * Gathers the operations on sales orders, waiting deliveries and deliveries into one list.
 */
import type {Operations} from '../../request/operation'
import {deliveryOperations} from './deliveries'
import {orderOperations} from './orders'
import {waitingOperations} from './waiting'

export const salesArea = [orderOperations, waitingOperations, deliveryOperations] satisfies Operations[]
