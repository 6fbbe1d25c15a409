import type {Sheet, Table} from './document'

export const escaped = (text: string) => text.replace(/[&<>"']/g, sign => `&#${sign.charCodeAt(0)};`)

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
    return `<td${column < texts ? '' : ' class="number"'}${span > 1 ? ` rowspan="${span}"` : ''}>${escaped(text)}</td>`
  }
  return rows.map((row, at) => `<tr>${row.map(cellAt(at)).join('')}</tr>`).join('')
}

function tableHtml(table: Table): string {
  const row = (tag: 'td' | 'th', cells: string[]) =>
    `<tr>${cells
      .map((text, i) => `<${tag}${i < table.texts ? '' : ' class="number"'}>${escaped(text)}</${tag}>`)
      .join('')}</tr>`
  return `${table.title ? `<h2>${escaped(table.title)}</h2>` : ''}
    <div class="table"><table>
      <thead>${row('th', table.head)}</thead>
      <tbody>${bodyOf(table)}</tbody>
      ${table.total ? `<tfoot>${row('td', table.total)}</tfoot>` : ''}
    </table></div>`
}

/** The same as its PDF, for whoever opens a shared bill on his phone. `more` stands below the tables. */
export const sheetPage = ({company, title, no, facts, tables}: Sheet, pdf: string, more = '') => `<!doctype html>
<html lang="zh">
<head>
  <meta charset="utf-8">
  <meta name="viewport" content="width=device-width, initial-scale=1">
  <meta name="robots" content="noindex">
  <title>${escaped(`${company} ${title}`)}</title>
  <link rel="icon" href="data:,">
  <style>
    * { box-sizing: border-box }
    body { margin: 0; background: #f4f5f7; color: #1d2129; font: 15px/1.5 system-ui, "Noto Sans SC", sans-serif }
    main { max-width: 640px; margin: 0 auto; padding: 20px 12px 32px }
    header { padding: 0 4px 12px }
    h1 { margin: 0; font-size: 20px }
    h2 { margin: 20px 4px 8px; font-size: 15px }
    p { margin: 0; color: #6b7280 }
    dl, .table { margin: 0 0 12px; border-radius: 12px; background: #fff }
    dl { display: grid; grid-template-columns: auto 1fr; gap: 6px 16px; padding: 14px 16px }
    dt { color: #6b7280 }
    dd { margin: 0; text-align: right; overflow-wrap: anywhere }
    .table { padding: 0 10px; overflow-x: auto }
    table { width: 100%; border-collapse: collapse }
    th, td { padding: 9px 4px; text-align: left; vertical-align: top; font-variant-numeric: tabular-nums }
    th { color: #6b7280; font-weight: 400; white-space: nowrap }
    td { border-top: 1px solid #eef0f3 }
    tfoot td { font-weight: 600 }
    .number { text-align: right; white-space: nowrap }
    @media (max-width: 480px) { table { font-size: 13px } }
    a { display: block; margin-top: 20px; color: #c9353a; text-align: center }
  </style>
</head>
<body>
  <main>
    <header><h1>${escaped(company)}</h1><p>${escaped([title, no].filter(Boolean).join(' '))}</p></header>
    <dl>${facts
      .filter(([, value]) => value)
      .map(([name, value]) => `<dt>${escaped(name)}</dt><dd>${escaped(value)}</dd>`)
      .join('')}</dl>
    ${tables.map(tableHtml).join('')}
    ${more}
    <a href="${escaped(pdf)}">下载 PDF</a>
  </main>
</body>
</html>`
