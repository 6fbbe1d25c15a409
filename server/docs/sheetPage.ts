import type {Sheet, Table} from './document'

export const escaped = (text: string) => text.replace(/[&<>"']/g, sign => `&#${sign.charCodeAt(0)};`)

/** A measure that is broken over two lines would be read as another one: "20×60mm", "100/56". */
const whole = (text: string) =>
  escaped(text).replace(/[\w.]+(?:[/×*~-][\w.%]+)+/g, part =>
    part.length < 24 ? `<span class="whole">${part}</span>` : part,
  )

/** What a row has in common with those above it in its first columns stands beside all of them, once. */
function bodyOf({rows, texts}: Table): string {
  const isSame = (a = -1, b: number, column: number) =>
    column < texts - 1 &&
    !!rows[a] &&
    rows[b]?.slice(0, column + 1).join('\n') === rows[a].slice(0, column + 1).join('\n')
  const cellAt = (at: number) => (text: string, column: number) => {
    if (isSame(at - 1, at, column)) return ''
    const end = rows.findIndex((_row, i) => i > at && !isSame(at, i, column))
    const span = (end < 0 ? rows.length : end) - at
    const look = column >= texts ? 'number' : text.length > 20 ? 'long' : ''
    return `<td${look && ` class="${look}"`}${span > 1 ? ` rowspan="${span}"` : ''}>${whole(text)}</td>`
  }
  return rows.map((row, at) => `<tr>${row.map(cellAt(at)).join('')}</tr>`).join('')
}

const style = `
    * { box-sizing: border-box }
    body { margin: 0; background: #f4f5f7; color: #1d2129; font: 15px/1.5 system-ui, "Noto Sans SC", sans-serif }
    main { max-width: 760px; margin: 0 auto; padding: 20px 12px 32px }
    header { padding: 0 4px 12px }
    header strong { display: block; margin-bottom: 12px; padding: 10px 14px; border-radius: 12px; background: #d92d20; color: #fff; font-size: 18px }
    h1 { margin: 0; font-size: 20px }
    h2 { display: flex; align-items: center; gap: 10px; margin: 20px 4px 8px; font-size: 15px }
    h2 img { width: 44px; height: 44px; border-radius: 8px; object-fit: cover }
    p { margin: 0; color: #6b7280 }
    .facts, .sums, .table { margin: 0 0 12px; border-radius: 12px; background: #fff }
    .facts { display: flex; align-items: start; gap: 16px; padding: 14px 16px }
    .facts img { width: 88px; height: 88px; border-radius: 8px; object-fit: cover }
    dl { display: grid; flex: 1; grid-template-columns: auto 1fr; gap: 6px 16px; margin: 0 }
    .sums { padding: 12px 16px; font-size: 17px; font-weight: 600 }
    dt { color: #6b7280; white-space: nowrap }
    dd { margin: 0; text-align: right; overflow-wrap: anywhere }
    .table { padding: 0 10px; overflow-x: auto }
    table { width: 100%; border-spacing: 0 }
    th, td { padding: 9px 4px; text-align: left; vertical-align: top; font-variant-numeric: tabular-nums }
    th { color: #6b7280; font-weight: 400; white-space: nowrap }
    td { min-width: 3.5em; border-top: 1px solid #eef0f3 }
    tfoot td { font-weight: 600 }
    .number { min-width: 0; text-align: right; white-space: nowrap }
    .long { min-width: 11em }
    .whole { white-space: nowrap }
    .grid { padding: 0 }
    .grid th, .grid td { padding: 9px 8px }
    .grid :is(th, td):first-child, .grid :is(th, td):last-child { position: sticky; background: #fff }
    .grid :is(th, td):first-child { left: -1px; min-width: 5.2em; max-width: 96px; padding-left: 14px; border-right: 1px solid #eef0f3 }
    .grid :is(th, td):last-child { right: -1px; padding-right: 15px; border-left: 1px solid #eef0f3 }
    a { display: block; margin-top: 20px; color: #c9353a; text-align: center }
    @media (max-width: 480px) { table { font-size: 13px } }
    @media print {
      @page { size: A4; margin: 12mm }
      body { background: none; font-size: 12px; print-color-adjust: exact }
      main { max-width: none; padding: 0 }
      table { font-size: 10px }
      dl { grid-template-columns: auto 1fr auto 1fr }
      dd { text-align: left }
      .facts, .sums, .table { padding-inline: 0; border-radius: 0; overflow: visible }
      .grid :is(th, td) { padding: 5px 3px }
      .grid :is(th, td):first-child, .grid :is(th, td):last-child { position: static; padding-inline: 0 }
      /* A total at the foot of each page would be read as that page's. */
      tfoot { display: table-row-group }
      tr { break-inside: avoid }
      h2 { break-after: avoid }
      a, .sign button, .sign canvas { display: none }
    }`

type Address = (file: string) => string

const image = (file: string | undefined, addressOf: Address) =>
  file ? `<img alt="" src="${escaped(addressOf(file))}">` : ''

function tableHtml(table: Table, addressOf: Address): string {
  const {title, picture, head, rows, total, texts} = table
  if (!rows.length) return ''
  const row = (tag: 'td' | 'th', cells: string[]) =>
    `<tr>${cells.map((text, i) => `<${tag}${i < texts ? '' : ' class="number"'}>${whole(text)}</${tag}>`).join('')}</tr>`
  // Colour and total stay in sight while the sizes between them move.
  const isGrid = texts === 1 && head.length > 4
  return `${title ? `<h2>${image(picture, addressOf)}${escaped(title)}</h2>` : ''}
    <div class="table${isGrid ? ' grid' : ''}"><table>
      <thead>${row('th', head)}</thead>
      <tbody>${bodyOf(table)}</tbody>
      ${total ? `<tfoot>${row('td', total)}</tfoot>` : ''}
    </table></div>`
}

const factsHtml = (facts: Sheet['facts']) =>
  facts
    .filter(([, value]) => value)
    .map(([name, value]) => `<dt>${escaped(name)}</dt><dd>${whole(value)}</dd>`)
    .join('')

type Around = {
  /** The address of its PDF. */
  pdf: string
  addressOf: Address
  /** What its reader must know first. */
  notice?: string
  /** What stands below the tables. */
  more?: string
}

const stateOf = ({title, isVoid, isFinished}: Sheet) =>
  isVoid ? `这张${title}已作废` : isFinished ? `这张${title}已终结，不再收货` : ''

/** The same as its PDF, for whoever opens a shared bill on his phone. */
export function sheetPage(sheet: Sheet, {pdf, addressOf, notice = stateOf(sheet), more = ''}: Around) {
  const {company, title, no, facts, picture, tables, sums = []} = sheet
  return page(
    `${company} ${title}`,
    `<header>${notice && `<strong role="alert">${escaped(notice)}</strong>`}
      <h1>${escaped(company)}</h1><p>${escaped([title, no].filter(Boolean).join(' '))}</p></header>
    <div class="facts">${image(picture, addressOf)}<dl>${factsHtml(facts)}</dl></div>
    ${tables.map(table => tableHtml(table, addressOf)).join('')}
    ${sums.length ? `<dl class="sums">${factsHtml(sums)}</dl>` : ''}
    ${more}
    <a href="${escaped(pdf)}">下载 PDF</a>`,
  )
}

function page(title: string, content: string) {
  return `<!doctype html>
<html lang="zh">
<head>
  <meta charset="utf-8">
  <meta name="viewport" content="width=device-width, initial-scale=1">
  <meta name="robots" content="noindex">
  <title>${escaped(title)}</title>
  <link rel="icon" href="data:,">
  <style>${style}</style>
</head>
<body>
  <main>
    ${content}
  </main>
</body>
</html>`
}

/** What somebody reads who finds no bill, and what he can do. */
export const textPage = (title: string, text: string) =>
  page(title, `<header><h1>${escaped(title)}</h1><p>${escaped(text)}</p></header>`)

/** For whoever opens a link after its time. */
export const endedPage = textPage(
  '链接已失效',
  '单据可能已改发给别人，或分享已超过90天。请联系发给您的工厂，重新分享一次。',
)
