import {DictCodes} from '@/core/enums'
import {today} from '../time'

type Entry = {codeValue: string; codeName: string; props?: string}

/** The last one is what a new plan gets. */
const urgencies: Entry[] = [
  {codeValue: '3', codeName: '特急', props: JSON.stringify({rgbCode: '#E5484D'})},
  {codeValue: '2', codeName: '加急', props: JSON.stringify({rgbCode: '#F5A623'})},
  {codeValue: '1', codeName: '普通', props: JSON.stringify({rgbCode: '#3B9E6B'})},
]

/** Next year's styles are made this year. */
function years(): Entry[] {
  const next = Number(today().slice(0, 4)) + 1
  return Array.from({length: 8}, (_, i) => String(next - i)).map(year => ({codeValue: year, codeName: year}))
}

/** Lists that no factory can change. */
export const systemDict = (typeId: string): Entry[] =>
  typeId === DictCodes.Year ? years() : typeId === DictCodes.UrgentType ? urgencies : []
