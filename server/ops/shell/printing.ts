import {printerTypes, releaseDelayOf} from 'print-module/engine/models'
import {permissionMap} from '@/core/permissionMap'
import {type BillName, contentOf, publishBill} from '../../docs/bills'
import {documentAddress, type Label, publish, published} from '../../docs/document'
import {barcodeLabels} from '../../docs/styleLabels'
import {printProgram} from '../../kinds/basedata/printConfig'
import {anyFunction, noRows, type Operations, type SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import {sql} from '../../store/db'
import {sum} from '../../store/num'
import {Refusal} from '../../store/refusal'
import type {Sent} from '../../store/sent'
import {now} from '../../time'
import {get, list} from '../common'
import {readersOfGarmentBill} from '../inventory/garmentPurchases'
import {readers} from '../purchase/readers'

const {basic, deliver} = permissionMap.workbench

/** The user's own configuration: an id from outside may be anybody's. */
export const ownConfig = (books: Books, id: number) =>
  books.where('printConfig', {id, clientDeviceNo: books.who.userId, flag: 1})[0]

/** The number of the print program that a request names by `printConfigId`; '' where the user has no such program yet. */
export function programOf(sent: Sent, books: Books): string {
  const config = ownConfig(books, sent.id('printConfigId'))
  if (config?.connectTypeId !== printProgram) throw new Refusal('没有PC打印程序的配置，请先到打印设置中添加')
  return config.code ?? ''
}

/**
 * Nothing leaves this machine: what the PC would have printed stands in the outbox. Nor is there a print program yet:
 * whoever wants the paper is answered where its PDF is.
 */
export function print({house}: Books, program: string, title: string, url: string) {
  house.outbox.add({kind: '打印', title, to: `PC打印程序 ${program}`.trim(), url})
  return {title, url}
}

/** What is longer than a morning's work of a printer was a slip. */
export const mostLabels = 2000

export function printLabels(sent: Sent, books: Books, title: string, labels: Label[], most = mostLabels) {
  const program = programOf(sent, books)
  if (!labels.length) throw new Refusal('没有需要打印的数量，请核对后再试')
  const count = sum(labels.map(({copies}) => copies))
  if (count > most) throw new Refusal(`这次有${count}张，一次最多打印${most}张`)
  return print(books, program, title, publish(books, {kind: 'labels', title, labels}))
}

/** Whoever may read a bill may print it: prices that he doesn't see aren't printed for him either. */
export const printBill = (bill: BillName, right: SignedIn['right']) =>
  ({
    right,
    run(sent, books) {
      const program = programOf(sent, books)
      const {id, kind, flag} = books.bill(sent.id('billId'))
      if (kind !== bill) throw new Refusal('单据不存在')
      if (flag < 0) throw new Refusal('单据已作废，不能打印')
      const {sheet, url} = publishBill(books, bill, id)
      return print(books, program, `${sheet.title} ${sheet.no}`, url)
    },
  }) satisfies SignedIn

/** Only documents of this factory: an address elsewhere isn't fetched. */
function printPdf(sent: Sent, books: Books) {
  const program = programOf(sent, books)
  const token = /document\/([\w-]+)\.pdf$/.exec(sent.text('pdfUrl'))?.[1] ?? ''
  const found = published(books.db, token)
  const content = found?.factoryId === books.who.factoryId && contentOf(books.house, found)
  if (!content) throw new Refusal('没有这个文件，请重新打开后再打印')
  const title = content.kind === 'sheet' ? `${content.title} ${content.no}` : content.title
  return print(books, program, title, documentAddress(books.who, token))
}

const anyConfig = get('printConfig', {right: anyFunction})

export const printingOperations = {
  /** Whose configurations is known from the session; deleted ones are never listed. */
  'qz-print-printer-list': list('printConfig', {
    right: anyFunction,
    others: noRows,
    where: (_sent, {who}) => [sql`clientDeviceNo = ${who.userId} and flag = 1`],
  }),
  'qz-fact-erp-print-config-get': {
    ...anyConfig,
    run(sent, books) {
      const config = ownConfig(books, sent.id('id'))
      if (!config) throw new Refusal('打印配置不存在')
      return anyConfig.run(sent, books)
    },
  } satisfies typeof anyConfig,
  'qz-print-printerFirmware-checkUpgrade': {
    right: anyFunction,
    run(sent, {house, who}) {
      const version = house.printers.firmwareFor(sent.text('mac').toUpperCase())
      if (!version) return {upgradeFlag: 0}
      const name = `${version}.bin`
      return {upgradeFlag: 1, name, upgradeUrl: `${who.address}firmware/${name}`}
    },
  },
  /** How long a phone keeps each type of printer after a print. */
  'qz-printV2-config-printerTypeConfigs': {
    right: anyFunction,
    run: () => ({
      rows: printerTypes.map(({id}) => {
        const {ios, android} = releaseDelayOf(id)
        return {printerType: id, disconnectDelayIos: ios, disconnectDelayAndroid: android}
      }),
    }),
  },
  /** The last news of each printer stand in the outbox. */
  'qz-log-add-bluetooth-printer-conn': {
    right: anyFunction,
    run(sent, {house: {outbox}}) {
      const [title, to] = ['打印机连接', sent.text('bluetoothName').slice(0, 50)]
      const text = `${sent.text('jvCode')} ${sent.text('connStatus') === '1' ? '已连接' : '连接不上'}`.slice(0, 100)
      const known = outbox.entries.find(entry => entry.title === title && entry.to === to)
      if (known) Object.assign(known, {text, at: now()})
      else outbox.add({kind: '日志', title, to, text})
    },
  },
  /** A deletion is a save with the flag -1. */
  'qz-print-printer-save': {
    right: anyFunction,
    run(sent, books) {
      const [id, isDeletion] = [sent.id('id'), sent.text('flag') === '-1']
      const config = id ? books.where('printConfig', {id, clientDeviceNo: books.who.userId})[0] : undefined
      // Deleted again after a lost answer, it is gone as well.
      if (config && isDeletion) return books.setFlag('printConfig', id, -1)
      if (id && config?.flag !== 1) throw new Refusal('打印配置不存在')
      return books.save('printConfig', {mainBean: sent.fields})
    },
  },

  'qz-fact-erp-trade-printFabricPurOrder': printBill('fabricPurOrder', readers.fabric.orders),
  'qz-fact-erp-trade-printFabricPurInBill': printBill('fabricPurBill', readers.fabric.bills),
  'qz-fact-erp-trade-printAccessoriesPurOrder': printBill('accessoriesPurOrder', readers.accessories.orders),
  'qz-fact-erp-trade-printAccessoriesPurInBill': printBill('accessoriesPurBill', readers.accessories.bills),
  'qz-fact-erp-trade-printFabricTakenBill': printBill('materialIssue', anyFunction),
  'qz-fact-erp-trade-printAccessoriesTakenBill': printBill('materialIssue', anyFunction),
  'qz-fact-erp-trade-printMatProductPurBill': printBill('garmentPurBill', (sent, books) =>
    readersOfGarmentBill(sent.id('billId'), books),
  ),
  'qz-fact-erp-trade-printSalesDeliverBill': printBill('salesDeliver', [deliver.deliver]),
  'qz-fact-erp-print-printPdfByUrl': {right: anyFunction, run: printPdf},
  'qz-fact-erp-mat-print-printMatProductSkuBarcode': {
    right: basic.matCode.printBarCode,
    run(sent, books) {
      const wanted = sent.list('details').map(line => ({skuId: line.id('skuId'), copies: line.int('printNum')}))
      const labels = barcodeLabels(
        books,
        wanted.filter(({copies}) => copies > 0),
      )
      if (!labels.length) throw new Refusal('请输入需要打印的数量')
      return printLabels(sent, books, '款号条码', labels)
    },
  },
} satisfies Operations
