import {DictCodes} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'
import {colorCardType, colorNumberType} from '../../fixed/dictTypes'
import type {Right} from '../../request/operation'
import {Refusal} from '../../store/refusal'

type Change = 'add' | 'update' | 'disabled'
type Rights = Record<Change, Right[]>

const {basic, inv, order} = permissionMap.workbench
const styles = [basic.matCode.add, basic.matCode.update]
/** Of whoever enters fabrics and accessories. */
export const materials = [basic.fabric.add, basic.fabric.update, basic.accessories.add, basic.accessories.update]
/** Whoever plans a style sets its processes and materials on the way. */
export const planners = [order.productorder.add, order.shoporder.transformPlan]
const movers = [inv.invInOut.in.add, inv.invInOut.out.add]

/** Kept on a screen of its own. Who fills in a form with such a field may add what its list lacks. */
const kept = ({add, update, disabled}: Record<Change, Right>, adders: Right[] = []): Rights => ({
  add: [add, ...adders],
  update: [update],
  disabled: [disabled],
})
/** Kept where it is used, by whoever uses it. */
const shared = (users: Right[]): Rights => ({add: users, update: users, disabled: users})

/** The same for every factory, or kept elsewhere. */
type Fixed = DictCodes.Year | DictCodes.UrgentType | DictCodes.SizeGroup
type Kept = Exclude<DictCodes, Fixed> | typeof colorCardType | typeof colorNumberType

const rights: Record<Kept, Rights> = {
  [DictCodes.Color]: kept(basic.colorManger, styles),
  [DictCodes.Size]: kept(basic.sizeManger),
  [DictCodes.ProductUnit]: kept(basic.unit),
  [DictCodes.ExecutiveStandards]: kept(basic.executiveStandard, styles),
  [DictCodes.SecurityCategory]: kept(basic.safeClass, styles),
  [DictCodes.SpecialProcess]: kept(basic.specialprocess),
  [DictCodes.AccessoriesSpec]: kept(basic.accessoriesSpec, materials),
  [DictCodes.AccessoriesColor]: kept(basic.accessoriesColor, materials),
  [DictCodes.AccessoriesUnit]: kept(basic.accessoriesUnit, materials),
  [DictCodes.AccessoriesClass]: kept(basic.accessoriesClass),
  [DictCodes.FabricClass]: kept(basic.fabricClass),
  [DictCodes.FabricUnit]: kept(basic.fabricUnit),
  [DictCodes.Ingredient]: kept(basic.fabricSpec),
  [DictCodes.PinType]: kept(basic.pinType),
  [colorCardType]: kept(basic.colorCard, materials),
  [colorNumberType]: shared([basic.colorCard, basic.fabric, basic.matCode, ...materials, ...styles, ...planners]),
  [DictCodes.Season]: shared(styles),
  [DictCodes.OtherCosts]: shared(styles),
  [DictCodes.FabricDosageArea]: shared([...styles, ...planners]),
  [DictCodes.InvInOutReason]: shared(movers),
}

/** Who may change the entries of a type. */
export function rightTo(change: Change, typeId: string): Right[] {
  const found = Object.hasOwn(rights, typeId) && rights[typeId as Kept]
  if (!found) throw new Refusal('没有这类字典')
  return found[change]
}
