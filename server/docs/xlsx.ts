/*
 * Writes a sheet as an .xlsx file by hand: a zip of XML parts that refer to each other by
 * relationship ids. Column widths are worked out first, because the layout of the facts, the row
 * heights and the merged cells all depend on them. The sheet is then flattened into lines, each
 * line becomes a row of XML, and an optional picture sits in the top right corner with parts of
 * its own.
 */
import {strToU8, zipSync} from 'fflate'
import {sum} from '@/core/sum'
import type {Sheet} from './document'

/**
 * Each part must begin with this: XML allows nothing before the declaration, not even a blank.
 */
const head = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>'
const schemas = 'http://schemas.openxmlformats.org'
const spreadsheet = `${schemas}/spreadsheetml/2006/main`
const relations = `${schemas}/officeDocument/2006/relationships`
const packages = `${schemas}/package/2006`
const drawings = `${schemas}/drawingml/2006`

/**
 * Tab and line breaks are kept. The signs are replaced in a single pass, so the ampersand of a new
 * `&#60;` isn't escaped again.
 */
const escaped = (text: string) =>
  // biome-ignore lint/suspicious/noControlCharactersInRegex: XML can't hold them, and one makes the whole file unreadable.
  text.replace(/[\u0000-\u0008\u000b\u000c\u000e-\u001f]/g, '').replace(/[&<>"]/g, sign => `&#${sign.charCodeAt(0)};`)

/**
 * These are positions in `cellXfs` below; whoever adds or moves a style there must do the same
 * here.
 */
const [plain, title, heading, framed, label] = [0, 1, 2, 3, 4]
/** The cells behind its `texts` hold numbers. The last one goes on to the end of the page. */
type Line = {cells: string[]; style: number; texts?: number; height?: number}

/** So many signs stand beside each other on A4. A Chinese one takes two. */
const pageWidth = 92
/**
 * "20米" is 4 wide. Spreading the text makes a sign outside the basic plane count once, as a wide
 * one, and not as two halves.
 */
const widthOf = (text: string) => [...text].reduce((width, sign) => width + (sign > '\u2e80' ? 2 : 1), 0)

/** "B", and "AB" behind "Z". */
const letters = (column: number): string =>
  (column < 26 ? '' : letters(Math.floor(column / 26) - 1)) + String.fromCharCode(65 + (column % 26))

/** "B7" */
const place = (column: number, row: number) => `${letters(column)}${row}`

/** The facts two beside each other, a long one alone, and under them the tables. */
function linesOf({title: name, no, facts, tables}: Sheet, widths: number[]): Line[] {
  const lines: Line[] = []
  // A fact without a value takes no space.
  for (const [name, value] of facts) {
    if (!value) continue
    const last = lines.at(-1)
    // A line that already holds two facts has four cells, so `others` isn't empty and the next
    // fact starts a new line.
    const [, before = '', ...others] = last?.cells ?? ['', '', '']
    // The earlier value must fit into the second column alone, as a name follows it; the later one
    // has all columns from the fourth on.
    const isShort = widthOf(before) < (widths[1] ?? 0) && widthOf(value) < sum(widths.slice(3))
    if (last && isShort && !others.length) last.cells.push(name, value)
    else lines.push({cells: [name, value], style: label})
  }
  // A table without rows vanishes with its title and head, and `widthsOf` leaves it out likewise.
  // `texts` goes only to the framed lines, so heads and facts are written as text throughout.
  return [
    {cells: [`${name} ${no}`], style: title},
    ...lines,
    ...tables
      .filter(table => table.rows.length)
      .flatMap(({title: name, head, rows, total, texts}) => [
        {cells: [''], style: plain},
        ...(name ? [{cells: [name], style: title}] : []),
        {cells: head, style: heading},
        ...[...rows, ...(total ? [total] : [])].map(cells => ({cells, style: framed, texts})),
      ]),
  ]
}

/** Each column by its longest text, together as wide as the page. */
function widthsOf({tables}: Sheet): number[] {
  // Total rows aren't measured; a long text there wraps, and the row's height allows for it.
  const rows = tables.filter(table => table.rows.length).flatMap(({head, rows}) => [head, ...rows])
  // At least four, because two facts beside each other need that many.
  const columns = Math.max(4, ...rows.map(row => row.length))
  // Two more than the text for some air, but between 10 and 40, so that one long remark doesn't
  // squeeze the others.
  const wanted = Array.from({length: columns}, (_, at) =>
    Math.min(40, Math.max(10, ...rows.map(row => widthOf(row[at] ?? '') + 2))),
  )
  // Wanted widths of 10, 10, 20 and 40 make 80, so each is multiplied by 92/80: 11.5, 11.5, 23 and
  // 46.
  return wanted.map(width => (width * pageWidth) / sum(wanted))
}

/**
 * Takes the widths first and so gives a function for `map`. `at` counts from 0, rows in the file
 * from 1.
 */
const row = (widths: number[]) => (line: Line, at: number) => {
  const {cells, style, texts = cells.length, height = 0} = line
  // The last cell is merged to the end of the line, so it has the width of all columns that are
  // left.
  const rest = (i: number) => (i === cells.length - 1 ? sum(widths.slice(i)) : (widths[i] ?? 0))
  // Spreadsheet programs don't fit a row's height to merged cells, so the wrapped lines are
  // estimated here: a text 50 wide in a column of 24 gives 51/24, rounded up to 3.
  const lines = Math.max(1, ...cells.map((cell, i) => Math.ceil((widthOf(cell) + 1) / rest(i))))
  // What is merged with the last cell has its frame too.
  const all = style === framed || style === heading ? widths.map((_, i) => cells[i] ?? '') : cells
  const content = all.map((cell, i) => {
    // Numbers are written as such so that people can calculate with them. "007" stays text and
    // keeps its zeros, as does anything with more than 15 digits before the point, which a
    // spreadsheet couldn't hold exactly. An empty cell isn't a number either.
    const isNumber = i >= texts && /^-?(0|[1-9]\d{0,14})(\.\d+)?$/.test(cell)
    const value = isNumber ? `<v>${cell}</v>` : `<is><t xml:space="preserve">${escaped(cell)}</t></is>`
    // In a line of facts names and values alternate: the even cells are grey names, the odd ones
    // plain values.
    const look = style === label && i % 2 ? plain : style
    return `<c r="${place(i, at + 1)}" s="${look}"${isNumber ? '' : ' t="inlineStr"'}>${value}</c>`
  })
  // In points: a title line takes 20 and any other 17, with 3 to spare, so two lines of plain text
  // get 37. A given height is only the least.
  const high = Math.max(height, lines * (style === title ? 20 : 17) + 3)
  return `<row r="${at + 1}" ht="${high}" customHeight="1">${content.join('')}</row>`
}

const font = (look: string) => `<font>${look}<name val="Microsoft YaHei"/></font>`
const align = (more = '') => `<alignment vertical="center" wrapText="1"${more}/>`
/**
 * Fonts, fills and borders are referred to by position, counted from 0, and the counts must match.
 * The first two fills are reserved by the format, so the grey behind headings has to be the third,
 * `fillId="2"`.
 */
const styles = `${head}<styleSheet xmlns="${spreadsheet}">
<fonts count="4">${font('<sz val="10"/>')}${font('<b/><sz val="13"/>')}${font('<b/><sz val="10"/>')}${font('<sz val="10"/><color rgb="FF86909C"/>')}</fonts>
<fills count="3"><fill><patternFill patternType="none"/></fill><fill><patternFill patternType="gray125"/></fill>
<fill><patternFill patternType="solid"><fgColor rgb="FFF4F5F7"/></patternFill></fill></fills>
<borders count="2"><border/><border>${['left', 'right', 'top', 'bottom'].map(side => `<${side} style="thin"><color rgb="FFC9CDD4"/></${side}>`).join('')}</border></borders>
<cellStyleXfs count="1"><xf/></cellStyleXfs>
<cellXfs count="5"><xf applyAlignment="1">${align()}</xf><xf fontId="1" applyFont="1" applyAlignment="1">${align()}</xf>
<xf fontId="2" fillId="2" borderId="1" applyFont="1" applyFill="1" applyBorder="1" applyAlignment="1">${align()}</xf>
<xf borderId="1" applyBorder="1" applyAlignment="1">${align()}</xf><xf fontId="3" applyFont="1" applyAlignment="1">${align()}</xf></cellXfs>
<cellStyles count="1"><cellStyle name="Normal" xfId="0" builtinId="0"/></cellStyles>
</styleSheet>`

/**
 * The bytes must be a JPEG, the only picture type that the file declares. Of width and height only
 * the ratio counts.
 */
export type Picture = {bytes: Uint8Array; width: number; height: number}

/** In points. A point has 12700 of the units in which drawings are measured. */
const pictureHeight = 96

/** At the end of the first row. */
function drawing({width, height}: Picture, column: number) {
  // The height is fixed and the width follows: a picture of 600 by 800 gets 1219200 units of
  // height and 914400 of width. Both places below need the same size.
  const size = `cx="${Math.round((pictureHeight * 12700 * width) / height)}" cy="${pictureHeight * 12700}"`
  return `${head}<xdr:wsDr xmlns:xdr="${drawings}/spreadsheetDrawing" xmlns:a="${drawings}/main"><xdr:oneCellAnchor>
<xdr:from><xdr:col>${column}</xdr:col><xdr:colOff>0</xdr:colOff><xdr:row>0</xdr:row><xdr:rowOff>0</xdr:rowOff></xdr:from><xdr:ext ${size}/>
<xdr:pic><xdr:nvPicPr><xdr:cNvPr id="2" name="图片"/><xdr:cNvPicPr/></xdr:nvPicPr>
<xdr:blipFill><a:blip xmlns:r="${relations}" r:embed="r1"/><a:stretch><a:fillRect/></a:stretch></xdr:blipFill>
<xdr:spPr><a:xfrm><a:off x="0" y="0"/><a:ext ${size}/></a:xfrm><a:prstGeom prst="rect"><a:avLst/></a:prstGeom></xdr:spPr></xdr:pic>
<xdr:clientData/></xdr:oneCellAnchor></xdr:wsDr>`
}

/**
 * Ids are given by position, r1, r2 and so on, and are written out as `r1` where they are used.
 * The worksheet must therefore stay the first target of the workbook.
 */
const linksTo = (...targets: [type: string, target: string][]) =>
  `${head}<Relationships xmlns="${packages}/relationships">${targets
    .map(([type, target], i) => `<Relationship Id="r${i + 1}" Type="${relations}/${type}" Target="${target}"/>`)
    .join('')}</Relationships>`

/** A document as a spreadsheet that people go on working with, and print on A4. */
export function sheetXlsx(sheet: Sheet, picture?: Picture): Uint8Array {
  const widths = widthsOf(sheet)
  const [first, ...others] = linesOf(sheet, widths)
  // `linesOf` puts the title first in any case, so `first` exists. With a picture its row is a
  // little higher than the picture, so that nothing below is covered.
  const lines = [{...(first as Line), height: picture ? pictureHeight + 4 : 30}, ...others]
  const last = widths.length - 1
  // Each line that ends early has its last cell stretched over the rest. Beside a picture the
  // title stops one column short: with five columns it takes A1:D1 and leaves E for the picture.
  // As there are at least four columns and the title is one cell, the list of merged cells is
  // never empty, which the format wouldn't allow.
  const merged = lines.flatMap(({cells}, at) => {
    const end = picture && !at ? last - 1 : last
    return cells.length - 1 < end ? `<mergeCell ref="${place(cells.length - 1, at + 1)}:${place(end, at + 1)}"/>` : []
  })
  // Each part named here is declared with its type and must also be among `texts` under `xl/`; the
  // picture's drawing appears in both or in neither.
  const parts = {
    'workbook.xml': 'spreadsheetml.sheet.main',
    'worksheets/sheet1.xml': 'spreadsheetml.worksheet',
    'styles.xml': 'spreadsheetml.styles',
    ...(picture && {'drawings/drawing1.xml': 'drawing'}),
  }
  // The order of the elements within the worksheet is prescribed, from `sheetPr` to `drawing`; a
  // spreadsheet program may refuse a file that departs from it. `fitToHeight="0"` fits the width
  // to one page and lets the length run over as many as it needs.
  const texts = {
    '[Content_Types].xml': `${head}<Types xmlns="${packages}/content-types"><Default Extension="jpeg" ContentType="image/jpeg"/>
<Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>
<Default Extension="xml" ContentType="application/xml"/>
${Object.entries(parts)
  .map(
    ([file, type]) =>
      `<Override PartName="/xl/${file}" ContentType="application/vnd.openxmlformats-officedocument.${type}+xml"/>`,
  )
  .join('')}</Types>`,
    '_rels/.rels': linksTo(['officeDocument', 'xl/workbook.xml']),
    'xl/_rels/workbook.xml.rels': linksTo(['worksheet', 'worksheets/sheet1.xml'], ['styles', 'styles.xml']),
    'xl/workbook.xml': `${head}<workbook xmlns="${spreadsheet}" xmlns:r="${relations}">
<sheets><sheet name="${escaped(sheet.title)}" sheetId="1" r:id="r1"/></sheets></workbook>`,
    'xl/styles.xml': styles,
    'xl/worksheets/sheet1.xml': `${head}<worksheet xmlns="${spreadsheet}" xmlns:r="${relations}">
<sheetPr><pageSetUpPr fitToPage="1"/></sheetPr>
<cols>${widths.map((width, i) => `<col min="${i + 1}" max="${i + 1}" width="${width.toFixed(1)}" customWidth="1"/>`).join('')}</cols>
<sheetData>${lines.map(row(widths)).join('')}</sheetData><mergeCells count="${merged.length}">${merged.join('')}</mergeCells>
<pageMargins left="0.5" right="0.5" top="0.5" bottom="0.6" header="0.3" footer="0.3"/>
<pageSetup paperSize="9" fitToHeight="0"/><headerFooter><oddFooter>&amp;R&amp;P / &amp;N</oddFooter></headerFooter>
${picture ? '<drawing r:id="r1"/>' : ''}</worksheet>`,
    ...(picture && {
      'xl/worksheets/_rels/sheet1.xml.rels': linksTo(['drawing', '../drawings/drawing1.xml']),
      'xl/drawings/drawing1.xml': drawing(picture, last),
      'xl/drawings/_rels/drawing1.xml.rels': linksTo(['image', '../media/picture.jpeg']),
    }),
  }
  // Texts become UTF-8, as their declaration says, while the picture's bytes go into the zip
  // unchanged.
  const files = Object.fromEntries(Object.entries(texts).map(([name, text]) => [name, strToU8(text)]))
  return zipSync({...files, ...(picture && {'xl/media/picture.jpeg': picture.bytes})})
}
