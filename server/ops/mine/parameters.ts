/*
 * Answers and saves the settings of a factory. Apps ask for values by code, the settings screen
 * asks for all descriptions with their values, and saving goes entry by entry through `save`.
 * Which right a save needs depends on its content, so `rightToSave` reads the same `data` list
 * that `save` then works through.
 */
import {permissionMap} from '@/core/permissionMap'
import {
  type Description,
  describe,
  fabricBaseUnit,
  inItsWords,
  isParameter,
  type ParameterCode,
  parameters,
  parameterValue,
} from '../../kinds/basedata/parameter'
import {workersProgram} from '../../outside/miniProgram'
import {anyFunction, everyone, type Operations, type Right, type SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import {sql} from '../../store/db'
import {Refusal} from '../../store/refusal'
import type {Sent} from '../../store/sent'
import {linkOf} from './shopLink'

const {paramSetting} = permissionMap.mine
const {batchPurIn} = permissionMap.workbench.production

/** Kinds of owner: the factory, or the whole installation. */
const factoryOwned = '7'

/** Whoever signs in first says what the factory works with; the screen of batch stock-in turns on what it needs. */
const rights: Partial<Record<string, Right[]>> = {
  type_of_production_item: [anyFunction],
  process_plan_can_inv_by_unlimited: [paramSetting, batchPurIn.add],
}

/**
 * The wider rights hold for an entry sent alone. With two entries `paramSetting` is needed, or the
 * second would be saved on the strength of the first one's code.
 */
function rightToSave(sent: Sent): Right[] {
  const [first, ...others] = sent.list('data')
  return (!others.length && first && rights[first.text('code')]) || [paramSetting]
}

function save(sent: Sent, books: Books) {
  const {unitId} = books.db.get(sql`select unitId from factory where id = ${books.who.factoryId}`) ?? {}
  for (const entry of sent.list('data')) {
    const code = entry.text('code')
    if (entry.text('ownerId') !== unitId) throw new Refusal('只能修改本厂的参数')
    if (!isParameter(code)) throw new Refusal('没有这个参数')
    // The id of the stored entry is reused, so each code keeps one record; without one, a new
    // record is made.
    const [old] = books.where('parameter', {code})
    books.save('parameter', {mainBean: {id: old?.id, code, val: entry.text('val')}})
  }
}

/** Asked for like a parameter, but nobody sets it. */
const syncFlag = 'sync_data_from_hfn_flag'

const codes = Object.keys(parameters) as ParameterCode[]

const parametersToSet = {
  right: paramSetting,
  run(sent, books) {
    const isKnitting = parameterValue(books, 'type_of_production_item') === '2'
    // Parameters marked `once` are not offered for setting, nor are those of cloth in a factory
    // whose production type is "2".
    const isOffered = ({once, ofCloth}: Description) => !once && !(ofCloth && isKnitting)
    // Any `readOnly` but "0", a missing one included, shows the whole list.
    const isShown = (code: ParameterCode) => sent.text('readOnly') !== '0' || isOffered(describe(code))
    const rows = codes.filter(isShown).map(code => {
      const {name, inputType, opts} = describe(code)
      const val = code === 'fabric_base_num_unit' ? fabricBaseUnit(books).codeValue : parameterValue(books, code)
      // Choices are worked out from the books at each call, and the key is absent where a
      // parameter has none.
      return {code, name: inItsWords(books, name), inputType, val, ...(opts && {opts: opts(books)})}
    })
    return {rows, total: rows.length}
  },
} satisfies SignedIn

export const parameterOperations = {
  /** By code. What isn't known here is left out, which the app takes for "not set". */
  'qz-fac-erp-config-param-getParamVals': {
    right: everyone,
    run(sent, books): Record<string, string | undefined> {
      // These are the codes asked for; inside this method they hide the list of all known codes
      // above.
      const codes = sent.text('codes').split(',')
      // For another kind of owner just these two values can be had, and an empty one is left out.
      if (sent.text('ownerKind') !== factoryOwned) {
        const {appId, userName} = workersProgram()
        const ofAll = {hfn_dadurad_worker_mp_app_id: appId, hfn_dadurad_worker_mp_user_name: userName}
        return Object.fromEntries(Object.entries(ofAll).filter(([code, value]) => value && codes.includes(code)))
      }
      const values = codes.filter(isParameter).map(code => [code, parameterValue(books, code)])
      // The flag comes from the shop link, as text like the other values: "0" without a link or
      // before the first copying, "1" after it.
      if (codes.includes(syncFlag)) values.push([syncFlag, String(linkOf(books)?.isSynced ?? 0)])
      return Object.fromEntries(values)
    },
  },
  /** Under both names. */
  'qz-fact-erp-config-param-findProductParams': parametersToSet,
  'qz-fac-erp-config-param-findProductParams': parametersToSet,
  'qz-fac-erp-config-param-saveOwnerVal': {right: rightToSave, run: save},
  'qz-fact-erp-config-param-getFabricBaseNumUnit': {right: everyone, run: (_sent, books) => fabricBaseUnit(books)},
} satisfies Operations
