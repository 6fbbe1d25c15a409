import type {ComponentType} from 'react'
import type {UpdateOptions} from './options'

/** A page is fetched anew by itself. */
export const withCodeUpdate = (App: ComponentType, _options: UpdateOptions) => App
