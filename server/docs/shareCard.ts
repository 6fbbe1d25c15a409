/*
 * Fills a fixed 420 × 336 HTML page from one sheet, without scripts. The sheet's facts are looked
 * up by their Chinese labels and the quantity is read from the last cell of the first table's
 * total row. A row whose value is missing is left out, so the card shows fewer lines rather than
 * empty ones.
 */
import type {Who} from '../people/sessions'
import {smallPicture} from '../store/captions'
import type {Sheet} from './document'
import {escaped} from './sheetPage'

/** The picture on a shared bill's card, 420 × 336: what it is, from whom, how many and by when. */
export function shareCard({company, title, facts, tables, picture: image}: Sheet, who: Who): string {
  // The labels are the keys: one that is reworded where the facts are made no longer matches here,
  // and its row vanishes without an error.
  const known = new Map(facts)
  const row = (name: string, value = '') => value && `<p><span>${name}</span>${escaped(value)}</p>`
  return `<!doctype html>
<html lang="zh">
<head>
  <meta charset="utf-8">
  <meta name="viewport" content="width=420">
  <style>
    * { box-sizing: border-box; margin: 0 }
    body { width: 420px; height: 336px; padding: 20px; overflow: hidden; background: #fff; color: #1d2129;
      font: 18px/1.5 system-ui, "Noto Sans SC", sans-serif }
    h1 { overflow: hidden; font-size: 22px; white-space: nowrap; text-overflow: ellipsis }
    h2 { color: #e5484d; font-size: 18px }
    div { display: flex; margin-top: 14px }
    img { margin-right: 16px; width: 150px; height: 200px; border-radius: 8px; object-fit: cover }
    section { flex: 1; min-width: 0 }
    p { margin-bottom: 8px; overflow: hidden; white-space: nowrap; text-overflow: ellipsis }
    span { display: block; color: #86909c; font-size: 14px; line-height: 1.2 }
  </style>
</head>
<body>
  <h1>${escaped(company)}</h1>
  <h2>${escaped(title)}</h2>
  <div>
    ${image ? `<img alt="" src="${escaped(smallPicture(image, who))}">` : ''}
    <section>
      ${row('款号', known.get('款号'))}
      ${row('工序', known.get('工序'))}
      ${row('数量', tables[0]?.total?.at(-1))}
      ${row('交货日期', known.get('交货日期'))}
    </section>
  </div>
</body>
</html>`
}
