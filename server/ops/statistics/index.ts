import type {Operations} from '../../request/operation'
import {materialStatistics} from './materials'
import {processStatistics} from './processes'
import {productionStatistics} from './production'

export const statisticsArea = [productionStatistics, processStatistics, materialStatistics] satisfies Operations[]

/** They may add up a year, and are answered beside all other requests. */
export const longReports = new Set(statisticsArea.flatMap(Object.keys))
