import type {Operations} from '../../request/operation'
import {materialStatistics} from './materials'
import {processStatistics} from './processes'
import {productionStatistics} from './production'

export const statisticsArea = [productionStatistics, processStatistics, materialStatistics] satisfies Operations[]
