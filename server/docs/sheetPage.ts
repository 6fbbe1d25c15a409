/*
 * Renders a sheet as a complete HTML page for screen and print, and short messages in the same
 * frame. A hash of the sheet without its signature links the parts: it is written to the page's
 * main element, and when the reader comes back to the tab a script compares it with the server's
 * x-seen header. If they differ, the page is loaded again with the old hash in its address. Given
 * that hash as seen, noticeOf can say that the bill has changed. A request that fails leaves the
 * page as it is.
 */
import {createHash} from 'node:crypto'
import {folded, type Sheet, type Table} from './document'

/**
 * Numeric references serve in text as well as in quoted attributes: "<" becomes "&#60;". Apply it
 * once only, since a second pass would turn that into "&#38;#60;" and the reader would see the
 * code instead of the sign.
 */
export const escaped = (text: string) => text.replace(/[&<>"']/g, sign => `&#${sign.charCodeAt(0)};`)

/** A measure or a colour's name that is broken over two lines would be read as another one: "20×60mm", "100/56". */
const whole = (text: string) =>
  escaped(text)
    .replace(/[\w.]+(?:[/×*~-][\w.%]+)+/g, part => (part.length < 24 ? `<span class="whole">${part}</span>` : part))
    .replace(/\r?\n/g, '<br>')

/** Read in chats, whose browsers are often years old: what those don't know stands beside something that they do. */
const style = `
    * { box-sizing: border-box }
    body { margin: 0; background: #f4f5f7; color: #1d2129; font: 15px/1.5 system-ui, "Noto Sans SC", sans-serif }
    main { max-width: 760px; margin: 0 auto; padding: 20px 12px 32px }
    header { display: grid; grid-template-columns: 1fr auto; gap: 0 16px; padding: 0 4px 12px }
    header h1, header p { grid-column: 1 }
    header img { grid-area: 1 / 2 / span 2; width: 64px; height: 64px; border-radius: 8px; object-fit: cover }
    main > strong { display: block; margin-bottom: 12px; padding: 10px 14px; border-radius: 12px; background: #d92d20; color: #fff; font-size: 18px }
    h1 { margin: 0; font-size: 20px }
    h2 { display: flex; align-items: center; margin: 20px 4px 8px; font-size: 15px }
    h2 img { margin-right: 10px; width: 44px; height: 44px; border-radius: 8px; object-fit: cover }
    p { margin: 0; color: #6b7280 }
    .facts, .sums, .table { margin: 0 0 12px; border-radius: 12px; background: #fff }
    .facts { padding: 14px 16px }
    dl { display: grid; grid-template-columns: auto minmax(0, 1fr); gap: 6px 16px; margin: 0 }
    .sums { padding: 12px 16px; font-size: 17px; font-weight: 600 }
    dt { color: #6b7280; white-space: nowrap }
    dd { margin: 0; text-align: right; word-break: break-word }
    /* Whole on a line of its own, unless that is too short. */
    dd .whole { display: inline-block; max-width: 100%; white-space: normal }
    .table { padding: 0 10px; overflow-x: auto }
    table { width: 100%; border-spacing: 0 }
    th, td { padding: 9px 4px; text-align: left; vertical-align: top; font-variant-numeric: tabular-nums }
    th { color: #6b7280; font-weight: 400; white-space: nowrap }
    td { min-width: 3.5em; border-top: 1px solid #eef0f3 }
    tfoot td { font-weight: 600 }
    .number { min-width: 0; text-align: right; white-space: nowrap }
    .whole { white-space: nowrap }
    .wide table { font-size: 13px }
    /* A phone has no column for it. */
    .name { display: none }
    .remark td { padding-top: 0; border: 0; color: #6b7280 }
    .hand, .paper { display: none }
    /* What is cut off at the edge must not be read as a smaller number. */
    .lines, .tight { --left: 0px; --right: 0px; --ends: linear-gradient(to right, transparent, #000 var(--left), #000 calc(100% - var(--right)), transparent);
      -webkit-mask-image: var(--ends); mask-image: var(--ends) }
    .less { --left: 40px }
    .more { --right: 40px }
    .grid th::before, .grid td::before { position: absolute; pointer-events: none }
    .grid.less th:first-child::before, .grid.less td:first-child::before { content: ""; top: 0; right: -36px; bottom: 0; left: 100%; background: linear-gradient(to left, #fff0, #fff 75%) }
    .grid.more th:last-child::before, .grid.more td:last-child::before { content: ""; top: 0; right: 100%; bottom: 0; left: -36px; background: linear-gradient(to right, #fff0, #fff 75%) }
    .grid { padding: 0 }
    .grid th, .grid td { padding: 9px 8px }
    .grid th:first-child, .grid td:first-child, .grid th:last-child, .grid td:last-child { position: sticky; background: #fff }
    .grid th:first-child, .grid td:first-child { left: -1px; min-width: 5.2em; max-width: 96px; padding-left: 14px; border-right: 1px solid #eef0f3 }
    .grid th:last-child, .grid td:last-child { right: -1px; padding-right: 15px; border-left: 1px solid #eef0f3 }
    /* Between both ends no size could be read: the last column moves, too. */
    .tight.less { --left: 0px }
    .tight th:last-child, .tight td:last-child { position: static }
    .tight th:last-child::before, .tight td:last-child::before { display: none }
    a { display: block; margin-top: 20px; color: #c9353a; text-align: center }
    @media screen and (min-width: 1000px) { .moving .table { margin-left: -110px; margin-right: -110px } }
    @media (max-width: 480px) {
      table { font-size: 13px }
      .grid th, .grid td { padding-left: 5px; padding-right: 5px }
      .lines .whole { min-width: 0 }
      .lines .name { display: table-row; font-weight: 600 }
      .lines .name + tr td { padding-top: 0; border: 0 }
      .lines tr:not(.name):not(.remark) > :first-child { display: none }
    }
    @media print {
      @page { size: A4; margin: 12mm; @bottom-right { content: counter(page) " / " counter(pages); color: #6b7280; font: 10px sans-serif } }
      body { background: none; font-size: 12px; -webkit-print-color-adjust: exact; print-color-adjust: exact }
      main { max-width: none; padding: 0 }
      table { font-size: 12px }
      .wide table { font-size: 10px }
      dl { grid-template-columns: auto 1fr auto 1fr }
      dd { text-align: left }
      th, td { padding-top: 6px; padding-bottom: 6px }
      .facts, .sums { padding-left: 4px; padding-right: 4px }
      .table { padding: 0 }
      .facts, .sums, .table { border-radius: 0; overflow: visible; -webkit-mask-image: none; mask-image: none }
      .grid th, .grid td { padding: 5px 3px }
      .grid th:first-child, .grid td:first-child, .grid th:last-child, .grid td:last-child { position: static; padding-left: 4px; padding-right: 4px }
      .grid th:last-child, .grid td:last-child { border-left: 0 }
      .grid th::before, .grid td::before { display: none }
      /* A total at the foot of each page would be read as that page's. */
      tfoot { display: table-row-group }
      tr { break-inside: avoid }
      h2, .name { break-after: avoid }
      .remark, .sums, .hand { break-before: avoid }
      .grid { break-inside: avoid }
      a, .moving { display: none }
      .paper { display: block }
      .hand { display: block; margin-top: 40px; text-align: right }
      .sign:not(.signed) { display: none }
    }`

type Address = (file: string) => string

/**
 * Without a file there is no tag at all, so callers can put the result straight into their markup.
 */
const image = (file: string | undefined, addressOf: Address) =>
  file ? `<img alt="" src="${escaped(addressOf(file))}">` : ''

/**
 * A table without rows yields nothing, not even its title or total. Otherwise its class follows
 * from its shape: more than one text column makes it "lines", else more than four columns make it
 * a "grid", and more than nine add "wide". The styles and the script for the edges depend on these
 * names.
 */
function tableHtml(table: Table, addressOf: Address): string {
  const {title, picture, head, rows, remarks = [], total, texts} = table
  if (!rows.length) return ''
  const cell = (tag: 'td' | 'th', text: string, look: string) =>
    `<${tag}${look && ` class="${look}"`}>${whole(text)}</${tag}>`
  // A colour's name and the like stays on one line.
  const lookOf = (text: string, column: number) => (column >= texts ? 'number' : text.length < 7 ? 'whole' : '')
  // Head, body and total share this, so their cells are aligned alike. With texts = 2, columns 0
  // and 1 hold text and those from 2 on are numbers; a text of up to 6 characters is kept on one
  // line, a longer one may wrap.
  const row = (tag: 'td' | 'th', cells: string[]) =>
    `<tr>${cells.map((text, column) => cell(tag, text, lookOf(text, column))).join('')}</tr>`
  // Remarks belong to rows by position, so both lists must keep the same order. A row without one
  // gets no extra line.
  const remark = (text = '') => text && `<tr class="remark"><td colspan="${head.length}">备注：${whole(text)}</td></tr>`
  // Colour and total stay in sight while the sizes between them move.
  const looks = ['table', texts > 1 ? 'lines' : head.length > 4 && 'grid', head.length > 9 && 'wide'].filter(Boolean)
  // On a narrow screen the first column of "lines" is hidden and this row stands in for it. It
  // appears only where the first cell changes: rows beginning A, A, B get one before the first and
  // one before the third. The first row has none before it to compare with, and neither has the
  // total, so a total that begins with a text gets its own.
  const name = ([text = '']: string[], [before]: string[] = []) =>
    texts > 1 && text !== before ? `<tr class="name"><td colspan="${head.length}">${whole(text)}</td></tr>` : ''
  return `${title ? `<h2>${image(picture, addressOf)}${escaped(title)}</h2>` : ''}
    <div class="${looks.join(' ')}"><table>
      <thead>${row('th', head)}</thead>
      <tbody>${rows.map((cells, at) => name(cells, rows[at - 1]) + row('td', cells) + remark(remarks[at])).join('')}</tbody>
      ${total ? `<tfoot>${name(total)}${row('td', total)}</tfoot>` : ''}
    </table></div>`
}

/** On a screen a grid moves between its ends, however many sizes it has. Paper can't: there it goes on below itself. */
function tablesHtml(table: Table, addressOf: Address): string {
  const parts = folded(table).map(part => tableHtml(part, addressOf))
  // A table that needn't be folded serves screen and paper alike and is written once.
  if (parts.length < 2) return parts.join('')
  // Both forms are in the page, and the styles show one of them: "moving" on a screen, "paper" in
  // print. Whatever looks for tables in the page meets the same rows twice.
  return `<div class="moving">${tableHtml(table, addressOf)}</div><div class="paper">${parts.join('')}</div>`
}

/**
 * Gives only the pairs, for the caller to put into a dl; the sums use it, too. A fact without a
 * value loses its label as well.
 */
const factsHtml = (facts: Sheet['facts']) =>
  facts
    .filter(([, value]) => value)
    .map(([name, value]) => `<dt>${escaped(name)}</dt><dd>${whole(value)}</dd>`)
    .join('')

type Around = {
  /** The address of its PDF. */
  pdf: string
  /**
   * Asked for the sheet's picture and those above its tables. The logo doesn't pass through it and
   * must come as a finished address.
   */
  addressOf: Address
  /** The whole address of the company's picture: an iPhone sends the link alone, and chats ask the page for its card. */
  logo?: string
  /** The mark of what its reader has read of it before. */
  seen?: string
  /** He has just signed what was signed already. */
  isLate?: boolean
  /** What stands below the tables. */
  more?: string
}

/** Tells by its look whether there is more at its left and right. */
const edges = `<script>
  for (const table of document.querySelectorAll('.table')) {
    const {cells} = table.querySelector('tr')
    const look = () => {
      const ends = cells[0].offsetWidth + cells[cells.length - 1].offsetWidth
      table.classList.toggle('tight', table.matches('.grid') && table.clientWidth - ends < 100)
      table.classList.toggle('less', table.scrollLeft > 2)
      table.classList.toggle('more', table.scrollLeft + table.clientWidth < table.scrollWidth - 2)
    }
    table.addEventListener('scroll', look)
    addEventListener('resize', look)
    look()
  }
</script>`

/** A page may stay open for days: whoever comes back to it finds the bill as it is then. */
const renewal = `<script type="module">
  const {seen} = document.querySelector('main').dataset
  document.addEventListener('visibilitychange', async () => {
    if (document.hidden) return
    const {status, headers} = await fetch(location.pathname, {method: 'HEAD', cache: 'no-store'}).catch(() => ({}))
    if (status === 404 || (status === 200 && headers.get('x-seen') !== seen)) location.replace('?seen=' + seen)
  })
</script>`

/** Tells apart what a page says. Who has signed changes nothing of that. */
export const markOf = ({sign: _, ...said}: Sheet) =>
  createHash('sha256').update(JSON.stringify(said)).digest('base64url').slice(0, 20)

/** What its reader must know first. */
function noticeOf(sheet: Sheet, seen = markOf(sheet), isLate = false) {
  const {title, sign, isVoid, isFinished} = sheet
  // The order of these checks is the order of importance, as only one notice is shown: that a bill
  // is void or finished outweighs anything about its signature, and a lost signature outweighs a
  // mere change.
  if (isVoid) return `这张${title}已作废`
  if (isFinished) return `这张${title}已终结，不再收货`
  if (sign?.picture && isLate) return `这张${title}已经签过名了`
  if (sign?.isLost) return '签名后有修改，请重新核对并签名'
  // Without a mark from before, seen is the present one, so a first visit shows nothing. A signed
  // bill stays silent even if the marks differ.
  return sign?.picture || seen === markOf(sheet) ? '' : `这张${title}刚刚有更新，请重新核对`
}

/**
 * The description is the value of the first fact and the number, whichever of them exist, so the
 * order of the facts decides what a chat shows. An entry that comes out empty, such as a missing
 * logo, gets no tag.
 */
const cardHtml = ({company, title, no, facts}: Sheet, logo = '') =>
  Object.entries({
    title: `${company} ${title}`,
    description: [facts[0]?.[1], no].filter(Boolean).join(' '),
    image: logo,
  })
    .map(([name, said]) => said && `<meta property="og:${name}" content="${escaped(said)}">`)
    .join('')

/** The same as its PDF, for whoever opens a shared bill on his phone. */
export function sheetPage(sheet: Sheet, {pdf, addressOf, logo, seen, isLate, more = ''}: Around) {
  const {company, title, no, facts, picture, tables, sums = [], sign, isVoid} = sheet
  const notice = noticeOf(sheet, seen, isLate)
  // The script for the edges runs as soon as it is read and looks up the tables then, so it must
  // stand below them. The line for signing by hand is written only while a signature is wanted,
  // none is there and the bill isn't void; the styles show it in print alone. What comes in as
  // more is inserted as it is and has to be finished markup.
  return page(
    `${company} ${title}`,
    `${notice && `<strong role="alert">${escaped(notice)}</strong>`}
    <header><h1>${escaped(company)}</h1><p>${escaped([title, no].filter(Boolean).join(' '))}</p>
      ${image(picture, addressOf)}</header>
    <dl class="facts">${factsHtml(facts)}</dl>
    ${tables.map(table => tablesHtml(table, addressOf)).join('')}
    ${sums.length ? `<dl class="sums">${factsHtml(sums)}</dl>` : ''}
    ${sign && !sign.picture && !isVoid ? `<p class="hand">${escaped(sign.title)}：${'_'.repeat(24)}　　日期：${'_'.repeat(16)}</p>` : ''}
    ${more}
    <a href="${escaped(pdf)}">下载 PDF</a>
    ${edges}${renewal}`,
    {mark: markOf(sheet), card: cardHtml(sheet, logo)},
  )
}

/**
 * The title is escaped here and must be handed over raw, while content and card are markup already
 * and go in unchanged. Pages of mere text leave the mark empty, which does no harm as they carry
 * no script that compares it.
 */
function page(title: string, content: string, {mark = '', card = ''} = {}) {
  // The empty icon keeps browsers from asking the server for a favicon.
  return `<!doctype html>
<html lang="zh">
<head>
  <meta charset="utf-8">
  <meta name="viewport" content="width=device-width, initial-scale=1">
  <meta name="robots" content="noindex">
  <title>${escaped(title)}</title>
  ${card}
  <link rel="icon" href="data:,">
  <style>${style}</style>
</head>
<body>
  <main data-seen="${mark}">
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
