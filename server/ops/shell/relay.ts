/*
 * Lets signed-in phones print for one another through `house.phones`, the state that updating,
 * releasing, printing and reporting share. A phone fetches its connection data, tells which
 * printers it has, and asks for a print under a `globalId`; the outcome is reported under that
 * same id. The lookup of printer addresses at the end reads the stored configurations instead.
 */
import {loopSeconds} from '../../outside/phones'
import {newWindow} from '../../people/sessions'
import {anyFunction, type Operations} from '../../request/operation'
import {sql} from '../../store/db'
import {isObject} from '../../store/sent'

const bluetooth = 1
const bill = 'bill'
const labels = 'barcode'

/** Phones that print for each other, and what they tell of their printers. */
export const relayOperations = {
  /** How a phone signs in to the broker: see `messages.ts`. */
  'qz-print-schedule-connect': {
    right: anyFunction,
    run(_sent, {who: {sessionId, address}}) {
      const name = newWindow(sessionId)
      const server = address.replace(/^https?:\/\//, '').replace(/\/$/, '')
      return {connectInfo: {clientId: name, userName: name, password: sessionId, server}, loopSeconds}
    },
  },
  'qz-print-schedule-servertime': {right: anyFunction, run: () => ({timestamp: Date.now()})},
  'qz-print-schedule-update': {
    right: anyFunction,
    run(sent, books) {
      const {who, house} = books
      const printers = sent.list('bluetoothInfo').map(({fields}) => fields)
      house.phones.update(who, books.find('staff', who.userId).authPhone ?? '', printers, sent.text('userName'))
      return {serverIp: who.ip}
    },
  },
  'qz-print-printer-disconnect': {right: anyFunction, run: (_sent, {who, house}) => house.phones.release(who)},

  /** What could not be printed here is printed by whoever holds that printer. */
  'qz-print-schedule-rePrint': {
    right: anyFunction,
    async wait(sent, {who, house}) {
      const contentType = sent.text('contentType')
      const [globalId, macOrName] = [sent.text('globalId'), sent.text('macOrName')]
      // An incomplete request or an unknown content type is answered with `result: false`, not
      // with a refusal.
      if (!globalId || !macOrName || ![bill, labels].includes(contentType)) return {result: false}
      // Waits for a print already under way; the content isn't handed over a second time.
      if (sent.is('isPrinting')) return house.phones.waitFor(who, globalId)
      // Labels never fall below 2, so they can't pass for a bill: a `sceneId` of 0 or 1 becomes 2,
      // while 5 stays 5.
      const sceneType = contentType === bill ? 1 : Math.max(2, sent.int('sceneId'))
      return house.phones.print(who, {globalId, macOrName, sceneType, content: sent.raw('content')})
    },
  },
  'qz-print-data-report': {
    right: anyFunction,
    run(sent, {who, house}) {
      const eventName = sent.text('eventName')
      const printData = sent.part('printData')
      const outcome = {result: eventName === 'success', error: printData.text('error') || undefined}
      // Other event names change nothing, though they are answered without an error.
      if (['success', 'fail'].includes(eventName)) house.phones.report(who, printData.text('globalId'), outcome)
    },
  },

  /** The printers that the factory's people have set up are its own. */
  'cs-findBoughtPrinterBySn': {
    right: anyFunction,
    run(_sent, {db, who}) {
      const rows = db.all(sql`select params from printConfig
        where factoryId = ${who.factoryId} and connectTypeId = ${bluetooth} and flag = 1`)
      const addresses = rows.map(({params}) => {
        const read = JSON.parse(params ?? '{}')
        return isObject(read) ? read.mac : undefined
      })
      // A printer that two people have set up is listed once, and configurations without a `mac`
      // drop out.
      return {row: [...new Set(addresses.filter(Boolean))]}
    },
  },
} satisfies Operations
