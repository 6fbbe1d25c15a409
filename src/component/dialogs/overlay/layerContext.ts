import {createContext} from 'react'
import type {Layer} from './layers'

/** The layer in which something is drawn; none on a screen. */
export const LayerContext = createContext<Layer | undefined>(undefined)
