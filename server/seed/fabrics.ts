/*
 * Enters three purchase bills for yarn and cloth, dated back from today by daysAgo. Suppliers,
 * warehouses, the buyer, fabrics and colours are looked up by name, so they must be entered
 * earlier: a missing one throws and ends the seeding.
 */
import {DictCodes} from '@/core/enums'
import {today} from '../time'
import type {Example} from './example'

/**
 * num counts in the unit of its purchase, and is saved unchanged as originalNum too.
 */
type Line = [fabric: string, color: string, num: number, price: number]
const purchases: {supplier: string; warehouse: string; daysAgo: number; unit: string; lines: Line[]}[] = [
  {
    supplier: '张家港润丰毛纺',
    warehouse: '纱线仓',
    daysAgo: 16,
    unit: '千克',
    lines: [
      ['26支美丽诺羊毛纱', 'W20雾蓝', 86.5, 138],
      ['26支美丽诺羊毛纱', 'W05燕麦', 120, 138],
      ['26支美丽诺羊毛纱', 'W31炭灰', 64.2, 142],
    ],
  },
  {
    supplier: '绍兴柯桥锦绣纺织',
    warehouse: '面料仓',
    daysAgo: 9,
    unit: '米',
    lines: [
      ['32支精梳棉毛圈布', '142#军绿', 460, 23.5],
      ['32支精梳棉毛圈布', '103#黑', 380, 23.5],
      ['32支精梳棉罗纹', '142#军绿', 52, 28],
    ],
  },
  {
    supplier: '绍兴柯桥锦绣纺织',
    warehouse: '面料仓',
    daysAgo: 2,
    unit: '米',
    lines: [['32支精梳棉毛圈布', '126#花灰', 295.5, 23.8]],
  },
]

/** What was bought of fabrics and yarns. */
export function fabricStock({save, id, entry}: Example) {
  // A colour is sought by name in the whole dictionary, the unit just among those of FabricUnit,
  // because a name may occur under several types.
  for (const {supplier, warehouse, daysAgo, unit, lines} of purchases)
    save('qz-fact-erp-fabric-pur-bill-saveBill', {
      mainBean: {
        providerId: id('provider', supplier),
        invId: id('inventory', warehouse),
        buyerId: id('staff', '周建军'),
        purTime: today(-daysAgo),
      },
      details: lines.map(([fabric, color, num, price]) => ({
        fabricId: id('fabric', fabric),
        colorId: id('dict', color),
        num,
        originalNum: num,
        originalNumUnitId: entry(DictCodes.FabricUnit, unit),
        price,
      })),
    })
}
