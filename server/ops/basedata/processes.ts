/*
 * Answers requests about production processes, the flows made up of them, and the fixed templates
 * from which a process can be copied. Reading is open to `anyFunction`; changes need rights of the
 * process screens, or of the style and worker forms where a process may be added on the way.
 * Saving a new process and copying a template both look for the name first and hand a disabled
 * process to `enableAgain`. A flow's lines hold process ids, which `addProcesses` resolves for the
 * list.
 */
import {permissionMap} from '@/core/permissionMap'
import {processTemplates} from '../../fixed/processTemplates'
import {anyFunction, type Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {telling} from '../../store/captions'
import {anyOf, type Row, sql} from '../../store/db'
import {Refusal} from '../../store/refusal'
import {Sent} from '../../store/sent'
import {disable, enable, get, getFull, list, save} from '../common'
import {enableAgain} from './entries'

const {process, basic} = permissionMap.workbench
const {processManage, processFlow} = process
const {worker} = permissionMap.mine
/** Whoever chooses processes for a style or a worker may add one that is missing. */
const adders = [
  processManage.add,
  processManage.update,
  basic.matCode.add,
  basic.matCode.update,
  worker.add,
  worker.update,
]

/**
 * Kept in a constant because the save operation below takes over its `right` and calls its `run`
 * after a check of its own.
 */
const saveProcess = save('process', {add: adders, update: processManage.update})

function copyTemplate(sent: Sent, books: Books) {
  const template = processTemplates.find(({id}) => id === sent.id('processTemplateId'))
  if (!template) throw new Refusal('没有这个工序模板')
  const {id: templateId, name, consumerMatTypeBit} = template
  // It may be there already: whoever taps it wants that one. A copy that was renamed is another process by now.
  const [copy] = books.where('process', {name})
  // A process of that name is used as it is, even if it was made by hand.
  const id = copy?.id ?? books.save('process', {mainBean: {name, consumerMatTypeBit}}).id
  // The template's id is noted on a new copy and not on a process that was found. One with a flag
  // below 1 has to be enabled first, which may be refused.
  if (!copy) books.change('process', id, {templateId})
  else if (copy.flag < 1) enableAgain(books, 'process', id, copy.name, [processManage.disable])
  // Read at the end, so that the answer shows the process as it is after enabling.
  return books.get('process', id).mainBean
}

/** The list shows what each flow consists of, in its order. */
function addProcesses<R extends Row>(flows: R[], books: Books) {
  // One query serves all flows of the page. Lines with equal `showOrder` follow their id.
  const lines = books.db.all(sql`select billId, processId from processFlow_details
    where billId ${anyOf(flows.map(flow => flow.id))} order by showOrder, id`)
  const used = books.referred('process', lines, 'processId')
  const processes = new Map(books.answer('process', [...used.values()], new Sent({})).map(row => [row.id, row]))
  // Grouping keeps the order of the rows, so each flow's lines stay sorted as the query gave them.
  const byFlow = Map.groupBy(lines, line => line.billId)
  // A flow without lines gets an empty list, and a line whose process isn't found is left out.
  return telling(flows, ({id}) => ({
    processList: (byFlow.get(id) ?? []).flatMap(line => processes.get(line.processId) ?? []),
  }))
}

export const processOperations = {
  'qz-fact-erp-produce-process-list': list('process', {right: anyFunction}),
  'qz-fact-erp-produce-process-get': get('process', {right: anyFunction}),
  'qz-fact-erp-produce-process-save': {
    ...saveProcess,
    run(sent, books) {
      const name = sent.text('name')
      // With an id it is an edit, and no name is looked up. An enabled process of the same name
      // isn't caught here either but goes on to the ordinary save.
      const [old] = sent.id('id') ? [] : books.where('process', {name, flag: 0})
      return old ? enableAgain(books, 'process', old.id, name, [processManage.disable]) : saveProcess.run(sent, books)
    },
  },
  'qz-fact-erp-produce-process-enable': enable('process', processManage.disable),
  'qz-fact-erp-produce-process-disable': disable('process', processManage.disable),
  /** Sets or clears one material for the listed processes; the other material and other processes stay. */
  'qz-fact-erp-mat-process-batchSetConsumerMatTypeBit': {
    right: processManage,
    run(sent, books) {
      const bit = sent.int('consumerMatTypeBit')
      // One bit per request: 3, which stands for both, is refused.
      if (bit !== 1 && bit !== 2) throw new Refusal('用料有误')
      for (const line of sent.list('details')) {
        const {id, consumerMatTypeBit: bits} = books.find('process', line.id('processId'))
        // Bits 3 with 2 unchecked give 3 & ~2 = 1; no bits yet with 1 checked give 1. Setting a
        // bit twice changes nothing.
        books.change('process', id, {consumerMatTypeBit: line.is('checked') ? (bits ?? 0) | bit : (bits ?? 0) & ~bit})
      }
    },
  },

  'qz-fact-erp-process-template-list': {
    right: anyFunction,
    run(sent) {
      // Type 0 means any type, and an empty search text is contained in every name.
      const [type, name] = [sent.int('productionType'), sent.text('searchToken')]
      const rows = processTemplates.filter(
        template => (!type || template.productionType === type) && template.name.includes(name),
      )
      return {rows, total: rows.length}
    },
  },
  'qz-fact-erp-mat-process-copyProcessFromTemplate': {right: adders, run: copyTemplate},

  'qz-fact-erp-produce-process-flow-findList': list('processFlow', {right: anyFunction, more: addProcesses}),
  'qz-fact-erp-produce-process-flow-getFull': getFull('processFlow', {
    right: anyFunction,
    // `toSorted` leaves the original array alone. Lines without `showOrder` count as 0, and equal
    // ones keep their order.
    more: ({details}) => ({details: details.toSorted((a, b) => (a.showOrder ?? 0) - (b.showOrder ?? 0))}),
  }),
  'qz-fact-erp-produce-process-flow-saveFull': save('processFlow', {
    add: [processFlow.add, processFlow.update],
    update: processFlow.update,
  }),
  'qz-fact-erp-produce-process-flow-enable': enable('processFlow', processFlow.disable),
  'qz-fact-erp-produce-process-flow-disable': disable('processFlow', processFlow.disable),
} satisfies Operations
