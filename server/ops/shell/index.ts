/*
 * Collects four tables of operations into one array, which is checked to hold nothing but
 * `Operations`.
 */
import type {Operations} from '../../request/operation'
import {homeOperations} from './home'
import {printingOperations} from './printing'
import {relayOperations} from './relay'
import {signInOperations} from './signIn'

export const shellArea = [signInOperations, homeOperations, printingOperations, relayOperations] satisfies Operations[]
