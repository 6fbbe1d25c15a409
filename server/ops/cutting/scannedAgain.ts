import {permissionMap} from '@/core/permissionMap'
import {handling} from '../../fixed/states'
import type {Operations, SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import {anyOf, sql} from '../../store/db'
import {Refusal} from '../../store/refusal'
import type {Sent} from '../../store/sent'
import {handOut, takeBack, withBundles} from './handling'
import {voidSteps} from './lastStep'

const {packScan, packReturn} = permissionMap.workbench.selfProduce

/** The last step of each of these bundles, by the bundle's id. */
const lastSteps = ({db}: Books, ids: number[]): Record<number, number> =>
  Object.fromEntries(
    db
      .all(sql`select bundleId, max(id) id from bundleLog where flag > 0 and bundleId ${anyOf(ids)} group by bundleId`)
      .map(({bundleId, id}) => [bundleId, id]),
  )

/**
 * A phone that has lost the answer hears by asking again which steps were done, and names these as `done`: somebody may
 * have taken them back since. Where its user has meant something else, it names them as `instead`: they are taken back,
 * and what is sent takes their place.
 */
const again = (did: number, idsOf: (sent: Sent) => number[], work: SignedIn['run']) => (sent: Sent, books: Books) => {
  const ids = idsOf(sent)
  const stepsIn = (field: string) => sent.ids(field).map(id => books.find('bundleLog', id))
  const [steps, done] = [stepsIn('instead'), stepsIn('done')]
  const latest = lastSteps(
    books,
    steps.map(({bundleId}) => bundleId),
  )
  withBundles(
    books,
    [...steps, ...done],
    ({bundleId}) => bundleId,
    step => {
      const {packageNo} = books.find('bundle', step.bundleId)
      if (step.flag < 0) throw new Refusal(`包${packageNo}之前已经提交，后来被作废了，请核对`)
      if (!done.includes(step) && (latest[step.bundleId] !== step.id || step.did !== did))
        throw new Refusal(`包${packageNo}之前已经提交，后来又有人处理过，这次的修改没有保存`)
    },
  )
  voidSteps(books, steps)
  if (ids.length || !(steps.length || done.length)) work(sent, books)
  return {steps: lastSteps(books, ids)}
}

export const scanOperations = {
  'qz-fact-erp-produce-plan-takenAwayPackage': {
    right: packScan,
    run: again(handling.out, sent => sent.ids('packageIds'), handOut),
  },
  'qz-fact-erp-produce-plan-returnPackage': {
    right: packReturn,
    run: again(handling.back, sent => sent.list('jsonParam').map(line => line.id('packageId')), takeBack),
  },
} satisfies Operations
