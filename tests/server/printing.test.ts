/*
 * Runs the printing side of the server end to end and reads the results back as a person or
 * scanner would: text pieces out of PDFs, codes out of drawn pictures, cells out of a workbook.
 * Some tests call the layout functions directly with made-up sheets and labels, others go through
 * the request interface to a configuration, a bill and the outbox. The helpers at the end turn a
 * PDF, given as bytes or by its address, into the texts of its first page. Within a test the steps
 * build on each other, since they share one set of books and one outbox.
 */
import {strFromU8, unzipSync} from 'fflate'
import {expect, test} from 'vitest'
import {barcodeModules, type Modules, qrModules} from '@/core/codes'
import {folded, type Label} from '../../server/docs/document'
import {labelCommands} from '../../server/docs/labelCommands'
import {labelPdf} from '../../server/docs/labelPdf'
import {sheetPage} from '../../server/docs/sheetPage'
import {sheetPdf} from '../../server/docs/sheetPdf'
import {barcodeLabels, washLabels} from '../../server/docs/styleLabels'
import {techSheetWord} from '../../server/docs/techSheet'
import {startServer} from '../../server/main'
import {operations} from '../../server/ops'
import {startSession} from '../../server/people/sessions'
import {createApi} from '../../server/request/api'
import {type Row, sql} from '../../server/store/db'
import {now, today} from '../../server/time'
import {codesIn} from './barcodes'
import {asOwner, testFactory} from './factory'
import {bytesOf, piecesIn} from './pdfs'

test('a user’s print configurations are his own, one of each kind', () => {
  const factory = testFactory()
  const {answer, sessionId, books, house, owner} = factory
  const ask = (apiKey: string, fields: Row) => answer({apiKey, sessionId, ...fields})
  const save = (jsonParam: Row) => ask('qz-print-printer-save', {jsonParam})
  const list = () => ask('qz-print-printer-list', {clientDeviceNo: owner.id}).data.rows
  const pc = {clientDeviceNo: owner.id, printChannelId: 6, connectTypeId: 4, scene: '0'}
  expect(list()).toEqual([])
  const {id} = save({...pc, code: '12', params: {proxyId: '12'}}).data
  // Neither a different code nor a different proxyId makes this another configuration: the other
  // fields are the same, so the save is refused and the list below still shows only 12.
  expect(save({...pc, code: '13', params: {proxyId: '13'}}).msg).toContain('已有')
  expect(list()).toMatchObject([
    {id, clientDeviceNo: owner.id, connectTypeId: 4, code: '12', params: '{"proxyId":"12"}'},
  ])
  // With its id the same configuration can be saved again without being refused as a duplicate.
  // The code is gone afterwards, so the save does not keep the earlier one.
  save({...pc, id, params: {}})
  expect(list()[0].code).toBeUndefined()
  const remove = () => save({id, clientDeviceNo: owner.id, flag: -1}).code
  expect([remove(), remove()]).toEqual([0, 0]) // the first answer may have been lost
  expect(list()).toEqual([])

  const print = (fields: Row) => ask('qz-fact-erp-trade-printFabricPurInBill', fields)
  const purchase = books.save('fabricPurBill', {
    mainBean: {
      providerId: books.save('provider', {mainBean: {name: '锦绣纺织', typeId: 1}}).id,
      invId: books.save('inventory', {mainBean: {name: '面料仓', typeId: 1}}).id,
    },
    details: [{fabricId: books.save('fabric', {mainBean: {code: 'F1', name: '毛圈布'}}).id, num: 2.5, price: 10}],
  }).id
  // This has the same fields as the configuration removed above, so it can only be saved because
  // that one is gone.
  const other = save({...pc, params: {}}).data.id
  expect(print({printConfigId: String(id), billId: purchase}).msg).toContain('没有PC打印程序的配置')
  // Without a program yet, too, the bill opens as a PDF.
  expect(print({printConfigId: other, billId: purchase}).data.url).toMatch(/pdf$/)
  // Taking the entry out matters for the count at the end of the test, which then covers only the
  // later print.
  expect(house.outbox.entries.shift()).toMatchObject({kind: '打印', to: 'PC打印程序'})
  save({id: other, params: {proxyId: '14'}})
  expect(print({printConfigId: other, billId: 1}).msg).toBe('单据不存在')
  expect(print({printConfigId: other, billId: purchase}).code).toBe(0)
  expect(house.outbox.entries[0]).toMatchObject({kind: '打印', to: 'PC打印程序 14'})
  // A void bill is still found, so the answer differs from the one for an id that does not exist.
  books.setFlag('fabricPurBill', purchase, -1)
  expect(print({printConfigId: other, billId: purchase}).msg).toContain('已作废')
  expect(ask('qz-fact-erp-print-printPdfByUrl', {printConfigId: other, pdfUrl: 'http://x.cn/a.pdf'}).code).toBe(-1)
  // Of the two prints that succeeded one was shifted out above, so a single entry shows that no
  // refused request left anything in the outbox.
  expect(house.outbox.entries.filter(entry => entry.kind === '打印')).toHaveLength(1)
})

/** Four points to each field, with white around them. */
function picture({width, height, isDark}: Modules, rowHeight = 4) {
  // The margin is ten fields, or 40 points, on each side. A QR code of 21 by 21 fields gives (21 +
  // 20) * 4 = 164 points across and 21 * 4 + 80 = 164 down.
  const [w, h] = [(width + 20) * 4, height * rowHeight + 80]
  // Four bytes to a point, all 255, make opaque white.
  const data = new Uint8ClampedArray(w * h * 4).fill(255)
  for (let y = 0; y < height * rowHeight; y++)
    for (let x = 0; x < width * 4; x++)
      if (isDark(Math.floor(x / 4), Math.floor(y / rowHeight))) {
        // The 40 added to x and y skips the margin, and the final 4 turns a point's index into
        // that of its first byte.
        const at = ((y + 40) * w + x + 40) * 4
        // Only red, green and blue go to zero. The fourth byte is the opacity and has to stay 255,
        // or the dark fields would be transparent.
        data.fill(0, at, at + 3)
      }
  return {data, width: w, height: h, colorSpace: 'srgb'} as ImageData
}

test('a reader finds in bar codes and QR codes what was written', async () => {
  expect(await codesIn(picture(qrModules('裁床扎号 A-001')))).toEqual(['QRCode 裁床扎号 A-001'])
  expect(await codesIn(picture(barcodeModules('SC2701010007'), 60))).toEqual(['Code128 SC2701010007'])
  // The barcodes of styles are made by us, check digit included.
  const {books} = testFactory()
  // One dict entry of each of the two types gives the style one pairing, and with it the SKU whose
  // barcode is read below.
  const dicts = ['601', '605'].map(typeId => books.save('dict', {mainBean: {typeId, codeName: '均'}}).id)
  const style = books.save('style', {mainBean: {name: '围巾', spec1Ids: dicts[0], spec2Ids: dicts[1]}}).id
  const [{barcode} = {barcode: ''}] = books.lines('style', 'skus', style)
  expect(await codesIn(picture(barcodeModules(barcode, 'EAN13'), 60))).toEqual([`EAN13 ${barcode}`])
})

test('what is printed stands in the outbox as a PDF', async () => {
  const {url, house, close} = await startServer({seed: true})
  // The requests skip HTTP but work on the same house as the running server, so the documents they
  // make can be fetched from its address.
  const api = createApi(house, operations)
  const sessionId = startSession(house.db, asOwner(house).owner)
  const ask = (apiKey: string, fields: Row) => api({apiKey, sessionId, ...fields}, {address: `${url}/`, ip: ''}).data
  const config = {connectTypeId: 4, params: {proxyId: '8'}}
  const printConfigId = ask('qz-print-printer-save', {jsonParam: config}).id
  const [plan] = ask('qz-fact-erp-produce-plan-findBill', {searchToken: 'MS7101', wrapper: true}).rows

  const {val: pdfUrl} = ask('qz-fact-erp-produce-plan-createBoom', {id: plan.id})
  ask('qz-fact-erp-print-printPdfByUrl', {printConfigId, pdfUrl})
  ask('qz-fact-erp-produce-plan-printBarcode', {printConfigId, producePlanId: plan.id})
  // The newest entry comes first: the labels were printed after the sheet.
  const [labels, sheet] = house.outbox.entries
  expect(sheet).toMatchObject({kind: '打印', title: `生产计划单 ${plan.planNo}`, url: pdfUrl})
  for (const text of ['南口制衣厂', '圆领羊毛套头衫', '杭州云裳服饰', '雾霾蓝', '800', '横机织片', plan.planNo])
    expect((await textsAt(sheet?.url)).join('')).toContain(text)
  expect((await textsAt(labels?.url)).join('')).toContain('成分：羊毛100%')
  // It does not matter which SKU this is, as only the number of copies is tested.
  const {id: skuId} = house.db.get(sql`select id from style_skus`) ?? {}
  const printed = (printNum: number) =>
    ask('qz-fact-erp-mat-print-printMatProductSkuBarcode', {jsonParam: {printConfigId, details: [{skuId, printNum}]}})
  // 2000 copies are the most that one request prints. One more brings back no address.
  expect([2000, 2001].map(count => !!printed(count)?.url)).toEqual([true, false])
  expect((await fetch(`${url}/document/none.pdf`)).status).toBe(404)
  // Who opens it after the plan was made void reads that first.
  ask('qz-fact-erp-produce-plan-delete', {id: plan.id})
  // Deleting leaves the plan in the books, where it is found by the flag -1.
  const [voided] = ask('qz-fact-erp-produce-plan-findBill', {flags: '-1', wrapper: true}).rows
  const {val: voidUrl} = ask('qz-fact-erp-produce-plan-createBoom', {id: voided.id})
  expect((await textsAt(voidUrl)).join('')).toContain('作废')

  // A style's sheet for the workshop says what the style is now.
  const sheetOf = async () => {
    const {product} = ask('qz-fact-erp-mat-product-getFull', {id: plan.productId})
    // An xlsx file is a zip archive. The texts are looked for in the sheet's own XML, so they must
    // stand in the cells and not in a separate table of shared strings. If the sheet is absent,
    // the empty default makes the expectation fail instead of the decoding.
    const {'xl/worksheets/sheet1.xml': cells = new Uint8Array()} = unzipSync(
      new Uint8Array(await (await fetch(product.qzCaption.processSheetDocId)).arrayBuffer()),
    )
    return strFromU8(cells)
  }
  expect(await sheetOf()).toContain('圆领羊毛套头衫')
  // The sheet is fetched again after this without any request to rebuild it, so a stored copy with
  // the old name would fail.
  asOwner(house).books.change('style', plan.productId, {name: '高领羊毛衫'})
  expect(await sheetOf()).toContain('高领羊毛衫')
  expect((await fetch(`${url}/style/${plan.productId}/x.xlsx`)).status).toBe(404)
  const {processSheetDocId = ''} = asOwner(house).books.find('style', plan.productId)
  // The last part of the address is computed from the style's processSheetDocId and a day, so an
  // address can be made here as it would have been on an earlier day.
  const wordOf = (day: number) => techSheetWord(processSheetDocId, today(day))
  // A word from 89 days back still opens the sheet and one from 91 days back does not. Day 90
  // itself is left untested.
  const opened = [-89, -91].map(day => fetch(`${url}/style/${plan.productId}/${wordOf(day)}.xlsx`))
  expect((await Promise.all(opened)).map(({status}) => status)).toEqual([200, 404])
  // This ages every document at once, so it has to come after all the reading of them above.
  house.db.exec(`update document set at = '${now(-91)}'`)
  expect((await fetch(sheet?.url ?? '')).status).toBe(404)
  await close()
})

test('long names and many sizes leave every number whole and no text over another', async () => {
  const long = '羊毛混纺圆领落肩提花套头衫'.repeat(5)
  // Fourteen numbers of five digits, 10000 to 10013, stand beside a name of 65 characters and
  // compete with it for the width.
  const numbers = Array.from({length: 14}, (_, i) => String(10_000 + i))
  const sheet = sheetPdf(
    {
      kind: 'sheet',
      company: long,
      title: '生产计划单',
      no: 'SC2701010001',
      facts: [['款名', long]],
      tables: [
        {texts: 1, head: ['颜色', ...numbers], rows: [[long, ...numbers]]},
        {
          texts: 3,
          head: ['面料', '规格', '说明', '金额'],
          rows: [['32支精梳棉毛圈布', '20×60mm', `${'x'.repeat(900)}${long.repeat(40)}`, '10.00']],
        },
      ],
    },
    '2027-01-01 10:00:00',
  )
  // However long one text is, the amount stands beside the beginning of its line, and the others have their room.
  const whole = [...numbers, '32支精梳棉毛圈布', '20×60mm', '10.00']
  // Each expected text must be a piece of its own on the first page, so a number broken over two
  // lines or cut short fails.
  expect(await textsIn(await bytesOf(sheet))).toEqual(expect.arrayContaining(whole))

  // The style's name loses its end. Size, pieces and colour never do, nor what the garment is made of.
  const steps = Array.from({length: 12}, (_, i) => `工序${i + 1}：${long}`)
  const marks = ['170/88A 1200件', '奶咖拼深咖撞色']
  const labels: Label[] = [
    {title: long, marks, lines: ['SC2701010001'], steps, qr: 'FP1', copies: 1},
    {title: long, marks, lines: [long, '填充物：白鸭绒90%'], barcode: '4006381333931', copies: 1},
  ]
  // Each label gets a PDF of its own, because only the first page is read. The pieces are joined
  // with commas, so a mark that was broken in two would no longer match.
  const textOf = async (label: Label) =>
    (await textsIn(await bytesOf(labelPdf({kind: 'labels', title: '', labels: [label]}))))
      .filter(text => text.trim())
      .join()
  const [card = '', wash = ''] = await Promise.all(labels.map(textOf))
  // Eight characters cover the step's number and the first words, as in 工序1：羊毛混纺. The rest of a
  // step may be cut off.
  for (const text of [...marks, ...steps.map(step => step.slice(0, 8))]) expect(card).toContain(text)
  for (const text of [...marks, '填充物：白鸭绒90%', '4006381333931']) expect(wash).toContain(text)
  const commands = labelCommands(labels, 460)
  // The space before and the line end after show that the mark is the whole last part of its
  // command.
  for (const text of marks) expect(commands).toContain(` ${text}\r\n`)
})

test('nobody signs a page on which nothing stands, nor a void bill', async () => {
  // Ten lengths in a row move the end of the table down the page line by line, so that the
  // signature is tried at different distances from the bottom edge.
  for (let count = 24; count < 34; count++) {
    const rows = Array.from({length: count}, () => ['毛圈布', '1'])
    const table = {texts: 1, head: ['面料', '数量'], rows, total: ['合计', `${count}`]}
    const head = {kind: 'sheet', company: '', title: '发货单', no: '1'} as const
    const sheet = {...head, facts: [], tables: [table], sign: {title: '签字'}}
    const last = async (isVoid = false) => {
      const pieces = await piecesIn(await bytesOf(sheetPdf({...sheet, isVoid}, now())), true)
      return pieces.map(({text}) => text).join()
    }
    expect(await last()).toContain('签字')
    // Together with the line above: wherever the signature lands, at least one row of the table is
    // on that page too.
    expect(await last()).toContain('毛圈布')
    if (count === 24) expect(await last(true)).not.toContain('签字')
  }
})

test('each page of a statement names its trader; a style’s name stays whole, without the emoji that no font has', async () => {
  const style = '羊毛混纺圆领落肩提花套头衫'.repeat(5)
  const row = ['2027-01-01', '销售发货单', '1,200.00']
  const table = {title: `${style}👍🏽❤️☎`, texts: 2, head: ['日期', '单据', '金额'], rows: Array(60).fill(row)}
  const sheet = {kind: 'sheet' as const, company: '', title: '对账单', no: '', tables: [table]}
  const bytes = await bytesOf(sheetPdf({...sheet, facts: [['往来单位', '云裳服饰']]}, now()))
  // Each reading gets its own copy of the bytes, so that the first cannot take them away from the
  // second.
  const textOf = async (isLast: boolean) => (await piecesIn(bytes.slice(), isLast)).map(({text}) => text).join('')
  // The telephone sign follows the name directly: the emoji go without leaving a gap or a box,
  // while a plain symbol stays.
  expect(await textOf(false)).toContain(`${style}☎`)
  expect(await textOf(true)).toContain('对账单 云裳服饰')
})

test('a grid of more sizes than A4 has room for goes on below, its sums once at the end', async () => {
  const sizes = Array.from({length: 20}, (_, i) => `${80 + i}`)
  const row = (name: string) => [name, ...sizes, '1990']
  const grid = {title: 'T', texts: 1, head: row('颜色'), rows: [row('黑')], total: row('合计')}
  // Of the 22 columns the first part takes the name and eleven sizes, 80 to 90. The second repeats
  // the name, so that its rows can be read alone, and takes 91 to 99 and the last column.
  const [first, second] = folded(grid)
  expect(first).toMatchObject({title: 'T', rows: [['黑', ...sizes.slice(0, 11)]]})
  expect(second).toMatchObject({
    rows: [['黑', ...sizes.slice(11), '1990']],
    total: ['合计', ...sizes.slice(11), '1990'],
  })
  // This needs a check of its own, because toMatchObject passes over properties it was not given.
  expect(second).not.toHaveProperty('title')
  // On a phone it stays one.
  const about = {kind: 'sheet' as const, company: '', title: '生产计划单', no: '', facts: []}
  const page = sheetPage({...about, tables: [grid]}, {pdf: '', addressOf: String})
  // The s flag lets the dot run across line ends, and the lazy match stops at the first closing
  // table tag. A grid split in two would therefore show only part of its head below.
  const [shown = ''] = /class="moving">.*?<\/table>/s.exec(page) ?? []
  expect([...shown.matchAll(/<th\b[^>]*>([^<]*)/g)].map(([, text]) => text)).toEqual(grid.head)

  // Twelve sizes with long names fit side by side only in letters that nobody reads.
  const named = Array.from({length: 12}, (_, i) => `${150 + 5 * i}/${76 + 4 * i}A加长`)
  // The figures 12207 to 12218 add up to the 146550 in the last column.
  const figures = named.map((_, i) => `${12207 + i}`)
  const wide = {texts: 1, head: ['颜色', ...named, '数量'], rows: [['深咖啡色拼驼色', ...figures, '146550']]}
  const pieces = await piecesIn(await bytesOf(sheetPdf({...about, tables: [wide]}, now())))
  expect(pieces.map(({text}) => text)).toEqual(expect.arrayContaining([...named, ...figures, '146550']))
  const [digits] = pieces.filter(({text}) => text === figures[0])
  // Five digits are 2.8 times as wide as they are high.
  expect(((digits?.right ?? 0) - (digits?.left ?? 0)) / 2.8).toBeGreaterThan(6.9)
})

test('a wash label says what a garment without a number is, and all that it is made of', () => {
  const {books} = testFactory()
  const [color = 0, size = 0] = ['601', '605'].map(
    typeId => books.save('dict', {mainBean: {typeId, codeName: '均'}}).id,
  )
  const made = {fabricIngredient: '羊毛100%', liningIngredient: '涤纶100%', fillerIngredient: '白鸭绒90%'}
  const {id} = books.save('style', {mainBean: {name: '围巾', spec1Ids: `${color}`, spec2Ids: `${size}`, ...made}})
  // The num of 30,000 comes out as three copies, so it is not itself the count of labels.
  expect(washLabels(books, id, [{spec1Id: color, spec2Id: size, num: 30_000}])).toMatchObject([
    {title: '围巾', lines: ['面料成分：羊毛100%', '里料成分：涤纶100%', '填充物：白鸭绒90%'], copies: 3},
  ])
  const [sku] = books.lines('style', 'skus', id)
  // The barcode label leaves out what the garment is made of, and without a style number no line
  // remains under the name.
  expect(barcodeLabels(books, [{skuId: sku?.id ?? 0, copies: 1}])).toMatchObject([{title: '围巾', lines: []}])
})

/**
 * The tests above can use these two constants because their bodies run only once the whole module
 * has been evaluated.
 */
const textsAt = async (url = '') => textsIn(new Uint8Array(await (await fetch(url)).arrayBuffer()))

/** The pieces of text on the first page, as another program reads them. */
const textsIn = async (data: Uint8Array) => (await piecesIn(data)).map(({text}) => text)
