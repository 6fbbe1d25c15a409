import type {Operations} from '../../operation'
import {homeOperations} from './home'
import {printingOperations} from './printing'
import {signInOperations} from './signIn'

export const shellArea = [signInOperations, homeOperations, printingOperations] satisfies Operations[]
