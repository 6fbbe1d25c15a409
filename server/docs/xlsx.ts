import {strToU8, zipSync} from 'fflate'
import type {Sheet} from './document'

const head = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>'
const spreadsheet = 'http://schemas.openxmlformats.org/spreadsheetml/2006/main'
const relations = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships'
const packages = 'http://schemas.openxmlformats.org/package/2006'

const escaped = (text: string) =>
  // biome-ignore lint/suspicious/noControlCharactersInRegex: XML can't hold them, and one makes the whole file unreadable.
  text.replace(/[\u0000-\u0008\u000b\u000c\u000e-\u001f]/g, '').replace(/[&<>"]/g, sign => `&#${sign.charCodeAt(0)};`)

const [plain, title, heading, framed] = [0, 1, 2, 3]
type Line = {cells: string[]; style: number}

/** "B7" */
const place = (column: number, row: number) => `${String.fromCharCode(65 + column)}${row}`

const row = ({cells, style}: Line, at: number) =>
  `<row r="${at + 1}">${cells
    .map((cell, i) => {
      const isNumber = /^-?(0|[1-9]\d{0,14})(\.\d+)?$/.test(cell)
      const value = isNumber ? `<v>${cell}</v>` : `<is><t xml:space="preserve">${escaped(cell)}</t></is>`
      return `<c r="${place(i, at + 1)}" s="${style}"${isNumber ? '' : ' t="inlineStr"'}>${value}</c>`
    })
    .join('')}</row>`

/** The facts two beside each other, and under them the tables. */
function linesOf({title: name, no, facts, tables}: Sheet): Line[] {
  const pairs = facts.filter(([, value]) => value)
  return [
    {cells: [`${name} ${no}`], style: title},
    ...Array.from({length: Math.ceil(pairs.length / 2)}, (_, i) => ({
      cells: pairs.slice(2 * i, 2 * i + 2).flat(),
      style: plain,
    })),
    ...tables
      .filter(table => table.rows.length)
      .flatMap(table => [
        {cells: [], style: plain},
        ...(table.title ? [{cells: [table.title], style: title}] : []),
        {cells: table.head, style: heading},
        ...[...table.rows, ...(table.total ? [table.total] : [])].map(cells => ({cells, style: framed})),
      ]),
  ]
}

const styles = `${head}<styleSheet xmlns="${spreadsheet}">
<fonts count="2"><font><sz val="11"/></font><font><b/><sz val="12"/></font></fonts>
<fills count="3"><fill><patternFill patternType="none"/></fill><fill><patternFill patternType="gray125"/></fill>
<fill><patternFill patternType="solid"><fgColor rgb="FFF2F3F5"/></patternFill></fill></fills>
<borders count="2"><border/><border>${['left', 'right', 'top', 'bottom'].map(side => `<${side} style="thin"/>`).join('')}</border></borders>
<cellStyleXfs count="1"><xf/></cellStyleXfs>
<cellXfs count="4"><xf/><xf fontId="1" applyFont="1"/>
<xf fontId="1" fillId="2" borderId="1" applyFont="1" applyFill="1" applyBorder="1"/><xf borderId="1" applyBorder="1"/></cellXfs>
</styleSheet>`

/** A document as a spreadsheet that people go on working with. */
export function sheetXlsx(sheet: Sheet): Uint8Array {
  const lines = linesOf(sheet)
  const columns = Math.max(...lines.map(line => line.cells.length))
  const files = {
    '[Content_Types].xml': `${head}<Types xmlns="${packages}/content-types">
<Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>
<Default Extension="xml" ContentType="application/xml"/>
${Object.entries({'workbook.xml': 'sheet.main', 'worksheets/sheet1.xml': 'worksheet', 'styles.xml': 'styles'})
  .map(
    ([file, type]) =>
      `<Override PartName="/xl/${file}" ContentType="application/vnd.openxmlformats-officedocument.spreadsheetml.${type}+xml"/>`,
  )
  .join('')}</Types>`,
    '_rels/.rels': `${head}<Relationships xmlns="${packages}/relationships">
<Relationship Id="r1" Type="${relations}/officeDocument" Target="xl/workbook.xml"/></Relationships>`,
    'xl/_rels/workbook.xml.rels': `${head}<Relationships xmlns="${packages}/relationships">
<Relationship Id="r1" Type="${relations}/worksheet" Target="worksheets/sheet1.xml"/>
<Relationship Id="r2" Type="${relations}/styles" Target="styles.xml"/></Relationships>`,
    'xl/workbook.xml': `${head}<workbook xmlns="${spreadsheet}" xmlns:r="${relations}">
<sheets><sheet name="${escaped(sheet.title)}" sheetId="1" r:id="r1"/></sheets></workbook>`,
    'xl/styles.xml': styles,
    'xl/worksheets/sheet1.xml': `${head}<worksheet xmlns="${spreadsheet}">
<cols><col min="1" max="${columns}" width="18" customWidth="1"/></cols>
<sheetData>${lines.map(row).join('')}</sheetData></worksheet>`,
  }
  return zipSync(Object.fromEntries(Object.entries(files).map(([name, text]) => [name, strToU8(text)])))
}
