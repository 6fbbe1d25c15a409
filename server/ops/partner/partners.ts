import {permissionMap} from '@/core/permissionMap'
import {leftAt} from '../../figures/materialUse'
import {holdersFor} from '../../figures/planMaterials'
import {cardOf} from '../../outside/miniProgram'
import {invitationTo, withdraw} from '../../people/invitations'
import {anyFunction, type Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {telling} from '../../store/captions'
import {type Row, sql} from '../../store/db'
import {idsIn} from '../../store/fields'
import {hasAll} from '../../store/list'
import {nameOfAny, someOf} from '../../store/names'
import {Refusal} from '../../store/refusal'
import {idOf, report} from '../../store/report'
import type {Sent} from '../../store/sent'
import {materials} from '../basedata/dictRights'
import {disable, enable, get, list, save} from '../common'

const {provider, process, inv} = permissionMap.workbench
const {supplier, processingFactor, client} = provider
/** Whoever gives work to a factory may add one on the way. */
const factoryAdders = [
  processingFactor.add,
  process.processOutSource.add,
  process.processOutSource.edit,
  permissionMap.homePage.produce.transmit,
  inv.repair.out.add,
  inv.repair.in.add,
]

/** `process` is the whole list of what the factory does; without it that stays as it is. */
function saveFactory(sent: Sent, books: Books) {
  const {process: processIds, ...factory} = sent.fields
  return books.save('processingFactory', {mainBean: {...factory, processIds}})
}

/** Factories and their processes as pairs: those of one factory, or those for one process. */
const factoryProcesses = (sent: Sent, books: Books) =>
  report(books, sent, {
    columns: {vuzavadId: idOf('processingFactory')`factory.id`, processId: idOf('process')`process.id`},
    from: sql`processingFactory factory join json_each('[' || processIds || ']') done
      join process on process.id = done.value`,
    where: [sql`factory.factoryId = ${books.who.factoryId}`, ...(sent.id('vuzavadId') ? [] : [sql`factory.flag = 1`])],
    filters: {vuzavadId: sql`factory.id`, processId: sql`process.id`},
    order: sql`factory.id, done.key`,
  })

function invite(sent: Sent, books: Books) {
  const {id, name, relTenantId} = books.find('processingFactory', sent.id('id'))
  // Whoever accepted a second invitation would take the place of the account that it has.
  if (relTenantId) throw new Refusal(`“${name}”已接受邀请，无需再邀请`)
  const url = invitationTo(books, id)
  books.house.outbox.add({kind: '分享', title: `邀请加工厂“${name}”`, url})
  return url
}

/** What a factory still has: whoever disables it is told. */
const addMaterials = <R extends Row>(factories: R[], books: Books) =>
  telling(factories, ({id = 0}) => ({stockNames: someOf(leftAt(books, id).map(id => nameOfAny(books.db, id)))}))

/** Who gives back what he was given for this plan, also if he was disabled since. Where nobody has any, all are there. */
const hasTaken = (planId: number) => sql`(id in ${holdersFor(planId)}
  or flag = 1 and not exists ${holdersFor(planId)})`

export const partnerOperations = {
  'qz-fact-erp-provider-list': list('provider', {right: anyFunction}),
  'qz-fact-erp-provider-get': get('provider', {right: anyFunction}),
  'qz-fact-erp-provider-save': save('provider', {add: [supplier.add, ...materials], update: supplier.update}),
  'qz-fact-erp-provider-enable': enable('provider', supplier.disable),
  'qz-fact-erp-provider-disable': disable('provider', supplier.disable),

  'qz-fact-erp-client-list': list('client', {right: anyFunction}),
  'qz-fact-erp-client-get': get('client', {right: anyFunction}),
  'qz-fact-erp-client-save': save('client', {add: client.add, update: client.update}),
  'qz-fact-erp-client-enable': enable('client', client.disable),
  'qz-fact-erp-client-disable': disable('client', client.disable),

  'qz-fact-erp-processing-factory-list': list('processingFactory', {
    right: anyFunction,
    also: ['withPlan'],
    where: sent => (sent.id('withPlan') ? [hasTaken(sent.id('withPlan'))] : []),
  }),
  'qz-fact-erp-processing-factory-get': get('processingFactory', {right: anyFunction, more: addMaterials}),
  'qz-fact-erp-processing-factory-save': {
    right: sent => (sent.id('id') ? processingFactor.update : factoryAdders),
    run: saveFactory,
  },
  'qz-fact-erp-processing-factory-enable': enable('processingFactory', processingFactor.disable),
  'qz-fact-erp-processing-factory-disable': disable('processingFactory', processingFactor.disable),

  'qz-fact-erp-produce-process-factory-list': {right: anyFunction, run: factoryProcesses},
  /** Follows each save of a factory, new or not, which has told the same: who adds one adds nothing more to it. */
  'qz-fact-erp-produce-process-factory-appendRelation': {
    right(sent, books) {
      const known = idsIn(books.find('processingFactory', sent.id('vuzavadId')).processIds)
      const isKnown = sent.ids('processIds').every(id => known.includes(id))
      return isKnown ? [processingFactor.update, ...factoryAdders] : processingFactor.update
    },
    run(sent, books) {
      const {id, processIds: old} = books.find('processingFactory', sent.id('vuzavadId'))
      const processIds = [old, ...sent.ids('processIds')].filter(Boolean).join(',')
      books.save('processingFactory', {mainBean: {id, processIds}}, {keepsAll: true})
    },
  },
  /** Factories that do all of the given processes. */
  'qz-fact-erp-product-process-factory-findWithVuzavad': list('processingFactory', {
    right: anyFunction,
    also: ['processId'],
    where(sent) {
      const ids = [...sent.ids('processIds'), ...sent.ids('processId')]
      return ids.length ? [hasAll('processIds', ids)] : []
    },
  }),

  'qz-fact-erp-processing-factory-inviterProFactMpParams': {
    right: processingFactor,
    run: (sent, books) => cardOf(invite(sent, books)),
  },
  'qz-fact-erp-processing-factory-inviterProFactMpAppCode': {
    right: processingFactor,
    run: (sent, books) => ({val: `${invite(sent, books)}/code.png`}),
  },
  'qz-fact-erp-processing-factory-unbindProcessVuzavad': {
    right: processingFactor,
    run(sent, books) {
      books.change('processingFactory', sent.id('id'), {relTenantId: 0})
      withdraw(books, sent.id('id'))
    },
  },
} satisfies Operations
