/** Simple drawings of garments, each in one colour: the example styles have no photos. */
export type Garment =
  | 'sweater'
  | 'cardigan'
  | 'turtleneck'
  | 'vest'
  | 'hoodie'
  | 'sweatshirt'
  | 'shirt'
  | 'plaid'
  | 'trousers'
  | 'skirt'
  | 'scarf'

/**
 * Apart from cloth, each is the id of a pattern in the defs of pictureOf. A new part needs a
 * pattern of that id there, or its overlay has nothing to show.
 */
type Part = 'cloth' | 'knit' | 'rib' | 'cable' | 'check'

/**
 * The shoulders stay where they are and hem sets the height of the lower edge. Its control point
 * lies 14 lower, which bends the middle down by half of that: with 486 the sides end at 486 and
 * the middle at 493.
 */
const body = (hem: number) =>
  `M234 118 Q300 150 366 118 L424 140 Q440 190 432 262 Q434 380 428 ${hem} Q300 ${hem + 14} 172 ${hem}
   Q166 380 168 262 Q160 190 176 140 Z`
/**
 * Both sleeves in one path, mirrored about x = 300: a point on the right is 600 minus its partner
 * on the left, as 522 is to 78. Change them in pairs.
 */
const sleeves = (cuff: number) =>
  `M176 140 Q132 156 118 214 L78 ${cuff} Q98 ${cuff + 18} 132 ${cuff + 16} L172 290 Q178 214 176 140 Z
   M424 140 Q468 156 482 214 L522 ${cuff} Q502 ${cuff + 18} 468 ${cuff + 16} L428 290 Q422 214 424 140 Z`
/**
 * The lower edge repeats the points of sleeves, so both must be given the same cuff, or the
 * ribbing slips off the sleeve.
 */
const cuffs = (cuff: number) =>
  `M84 ${cuff - 24} L78 ${cuff} Q98 ${cuff + 18} 132 ${cuff + 16} L140 ${cuff - 8} Q108 ${cuff - 6} 84 ${cuff - 24} Z
   M516 ${cuff - 24} L522 ${cuff} Q502 ${cuff + 18} 468 ${cuff + 16} L460 ${cuff - 8} Q492 ${cuff - 6} 516 ${cuff - 24} Z`
/**
 * A band 28 high whose lower edge is that of body, so it takes the same number. The line that
 * borders it is written out by hand where it is used: hem(486) starts at 458 with its control at
 * 472, hem(478) at 450 and 464. Move them together.
 */
const hem = (at: number) => `M171 ${at - 28} Q300 ${at - 14} 429 ${at - 28} L428 ${at} Q300 ${at + 14} 172 ${at} Z`
/**
 * Its inner edge, from 240 108 to 360 108, is drawn once more as a line by the sweater and the
 * sweatshirt.
 */
const neckline = 'M228 116 Q300 178 372 116 L360 108 Q300 150 240 108 Z'

/**
 * COLOR is a placeholder that pictureOf replaces. The patterns consist of strokes on a clear
 * ground, so the shape is painted twice: first the colour, then the texture over it.
 */
const path = (d: string, part: Part = 'cloth') =>
  `<path d="${d}" fill="COLOR"/>${part === 'cloth' ? '' : `<path d="${d}" fill="url(#${part})"/>`}`
/**
 * Black at low opacity darkens whatever lies beneath, so one drawing serves for any colour of
 * cloth.
 */
const line = (d: string, width = 2) =>
  `<path d="${d}" fill="none" stroke="#000" stroke-opacity=".28" stroke-width="${width}" stroke-linecap="round"/>`
/**
 * Needs the filter soft from pictureOf. Keep a fold slightly bent or slanted: the filter's region
 * is measured by the bounding box, and an exactly upright or level stroke has one without width or
 * height.
 */
const fold = (d: string) =>
  `<path d="${d}" fill="none" stroke="#000" stroke-opacity=".13" stroke-width="9" stroke-linecap="round" filter="url(#soft)"/>`
const button = (x: number, y: number) =>
  `<circle cx="${x}" cy="${y}" r="5" fill="#fff" fill-opacity=".85" stroke="#000" stroke-opacity=".35"/>`
/**
 * Joined with an empty string, since an array put into a template would bring commas into the
 * markup. i runs from 0 to count - 1.
 */
export const each = (count: number, draw: (i: number) => string) =>
  Array.from({length: count}, (_, i) => draw(i)).join('')
/**
 * Spread evenly with both ends included: from 190 to 462, six buttons stand 54.4 apart. count must
 * be at least 2, for with 1 the division is 0 / 0 and the height becomes NaN.
 */
const buttons = (from: number, to: number, count: number) =>
  each(count, i => button(300, from + ((to - from) * i) / (count - 1)))

const folds = fold('M196 300 Q214 380 204 440') + fold('M402 296 Q386 372 398 446') + fold('M128 250 Q118 320 108 380')
/**
 * Sleeves and body have the same colour, so these lines are what parts them. They start and end on
 * the points where sleeves meets the body.
 */
const seams = line('M176 140 Q180 214 172 290') + line('M424 140 Q420 214 428 290')

/** A top with long sleeves, ribbed at its ends. */
const top = (part: Part, neck: string) =>
  path(sleeves(444), part) +
  path(body(486), part) +
  folds +
  path(cuffs(444), 'rib') +
  path(hem(486), 'rib') +
  seams +
  line('M171 458 Q300 472 429 458') +
  neck

/**
 * Painted from back to front: the hood, its dark opening, the edge, and the white cords on top.
 */
const hood =
  path('M222 128 Q196 60 262 44 Q300 34 338 44 Q404 60 378 128 Q300 186 222 128 Z') +
  '<path d="M240 122 Q226 74 300 68 Q374 74 360 122 Q300 162 240 122 Z" fill="#000" fill-opacity=".32"/>' +
  line('M222 128 Q300 186 378 128', 3) +
  '<path d="M276 152 L272 226 M324 152 L328 218" stroke="#fff" stroke-opacity=".85" stroke-width="4" stroke-linecap="round"/>'
const pocket = line('M222 450 L236 372 L364 372 L378 450', 3) + line('M236 372 L222 410') + line('M364 372 L378 410')

/**
 * Either half is listed twice with the same points, once filled and once as an outline. Change
 * both.
 */
const collar =
  path('M232 118 L262 96 L300 146 L268 178 Z') +
  path('M368 118 L338 96 L300 146 L332 178 Z') +
  line('M232 118 L262 96 L300 146 L268 178 Z') +
  line('M368 118 L338 96 L300 146 L332 178 Z')
/**
 * Has no ribbed ends, just the lines where cuffs would begin: 420, 438 and 436 follow from the 444
 * given to sleeves. The buttons, at x = 300, run midway between the two lines of the front. The
 * collar comes last so that it covers the neck of the body.
 */
const shirt = (part: Part) =>
  path(sleeves(444), part) +
  path(body(494), part) +
  folds +
  seams +
  line('M286 160 L286 500') +
  line('M314 160 L314 500') +
  buttons(190, 462, 6) +
  line('M338 232 L398 232 L398 292 Q368 312 338 292 Z') +
  line('M84 420 Q108 438 140 436') +
  line('M516 420 Q492 438 460 436') +
  collar

/**
 * The record's type demands a drawing for every Garment. What is joined later is painted over what
 * came before, so the order of the parts is their layering. The skirt's nine pleats follow its
 * curved lower edge by a sine: they end at 496 for i = 0 and 8, and at 504 for i = 4.
 */
const drawings: Record<Garment, string> = {
  sweater: top('knit', path(neckline, 'rib') + line('M240 108 Q300 150 360 108')),
  turtleneck: top(
    'rib',
    path('M240 136 Q236 96 246 72 Q300 60 354 72 Q364 96 360 136 Q300 164 240 136 Z', 'rib') +
      line('M242 100 Q300 116 358 100', 3),
  ),
  cardigan: top(
    'knit',
    path(
      'M228 116 L300 300 L300 496 L282 495 L282 310 L220 122 Z M372 116 L300 300 L300 496 L318 495 L318 310 L380 122 Z',
      'rib',
    ) +
      '<path d="M240 110 Q300 140 360 110 L300 296 Z" fill="#000" fill-opacity=".28"/>' +
      line('M240 112 L300 298 L360 112') +
      line('M300 298 L300 498') +
      buttons(320, 470, 5),
  ),
  vest:
    path(
      `M214 112 L244 112 L300 232 L356 112 L386 112 Q398 200 434 262 Q436 380 428 478 Q300 492 172 478 Q164 380 166 262 Q202 200 214 112 Z`,
      'cable',
    ) +
    path(
      'M214 112 Q202 200 166 262 L180 272 Q222 206 230 112 Z M386 112 Q398 200 434 262 L420 272 Q378 206 370 112 Z',
      'rib',
    ) +
    path('M240 112 L300 240 L360 112 L346 112 L300 206 L254 112 Z', 'rib') +
    path(hem(478), 'rib') +
    line('M171 450 Q300 464 429 450') +
    line('M240 112 L300 240 L360 112'),
  hoodie: top('cloth', pocket + hood),
  sweatshirt: top(
    'cloth',
    path(neckline, 'rib') + line('M240 108 Q300 150 360 108') + line('M282 160 L300 188 L318 160'),
  ),
  shirt: shirt('cloth'),
  plaid: shirt('check'),
  trousers:
    path('M196 84 L404 84 Q420 280 424 528 L326 532 L302 230 L298 230 L274 532 L176 528 Q180 280 196 84 Z') +
    fold('M228 260 Q222 380 226 500') +
    fold('M372 260 Q378 380 374 500') +
    line('M194 112 L406 112') +
    line('M300 112 L300 226') +
    line('M208 116 Q214 168 192 186') +
    line('M392 116 Q386 168 408 186') +
    line('M236 120 L228 520', 1) +
    line('M364 120 L372 520', 1) +
    button(300, 98),
  skirt:
    path('M214 92 L386 92 L452 488 Q300 518 148 488 Z') +
    path('M214 92 L386 92 L390 122 L210 122 Z', 'rib') +
    each(9, i => line(`M${226 + i * 18.5} 124 L${176 + i * 31} ${496 + 8 * Math.sin((i * Math.PI) / 8)}`)) +
    each(4, i => fold(`M${244 + i * 37} 150 L${206 + i * 62} 480`)),
  scarf:
    path('M196 96 Q300 40 404 96 Q430 170 372 222 Q300 262 228 222 Q170 170 196 96 Z', 'rib') +
    '<path d="M232 122 Q300 88 368 122 Q300 170 232 122 Z" fill="#000" fill-opacity=".3"/>' +
    path('M236 214 L318 232 L300 500 L206 492 Z', 'rib') +
    path('M296 232 L370 208 L404 452 L318 470 Z', 'rib') +
    line('M236 214 L206 492') +
    line('M318 232 L300 500') +
    line('M370 208 L404 452') +
    fold('M210 150 Q300 226 392 150') +
    each(9, i => line(`M${210 + i * 11} 493 L${207 + i * 11.4} 528`, 4)) +
    each(8, i => line(`M${324 + i * 11} ${469 - i * 2.2} L${328 + i * 11.6} ${502 - i * 2.2}`, 4)),
}

/**
 * The drawings are built once, when the module loads, and coloured for each call. The colour
 * stands in fill as given, so it has to be an SVG paint such as #1F2A44.
 */
export const garmentSvg = (garment: Garment, color: string) => pictureOf(drawings[garment], color)

/** A drawing before a wall, in soft light. */
export const pictureOf = (drawing: string, color: string) => `
<svg xmlns="http://www.w3.org/2000/svg" width="600" height="600" viewBox="0 0 600 600">
  <defs>
    <linearGradient id="wall" x2="0" y2="1"><stop stop-color="#F6F4F1"/><stop offset="1" stop-color="#E4E0DA"/></linearGradient>
    <linearGradient id="light" x2="1" y2="1">
      <stop stop-color="#fff" stop-opacity=".2"/><stop offset=".5" stop-opacity="0"/><stop offset="1" stop-opacity=".2"/>
    </linearGradient>
    <filter id="soft" x="-50%" y="-50%" width="200%" height="200%"><feGaussianBlur stdDeviation="7"/></filter>
    <filter id="shadow" x="-20%" y="-20%" width="140%" height="140%">
      <feDropShadow dx="0" dy="12" stdDeviation="12" flood-color="#3A2F24" flood-opacity=".3"/>
    </filter>
    <pattern id="knit" width="12" height="10" patternUnits="userSpaceOnUse">
      <path d="M0 1 L6 8 L12 1" fill="none" stroke="#000" stroke-opacity=".13" stroke-width="2"/>
    </pattern>
    <pattern id="rib" width="9" height="9" patternUnits="userSpaceOnUse">
      <path d="M2 0 V9" stroke="#000" stroke-opacity=".17" stroke-width="3"/>
    </pattern>
    <pattern id="cable" width="44" height="48" patternUnits="userSpaceOnUse">
      <path d="M10 0 C10 16 30 12 30 24 S10 36 10 48 M30 0 C30 16 10 12 10 24 S30 36 30 48 M41 0 V48" fill="none"
        stroke="#000" stroke-opacity=".17" stroke-width="4"/>
    </pattern>
    <pattern id="check" width="56" height="56" patternUnits="userSpaceOnUse">
      <path d="M0 14 H56 M14 0 V56" stroke="#000" stroke-opacity=".24" stroke-width="20"/>
      <path d="M0 42 H56 M42 0 V56" stroke="#fff" stroke-opacity=".4" stroke-width="3"/>
    </pattern>
  </defs>
  <rect width="600" height="600" fill="url(#wall)"/>
  <g filter="url(#shadow)">${drawing.replaceAll('COLOR', color)}</g>
  <rect width="600" height="600" fill="url(#light)" opacity=".35"/>
</svg>`

/** The example factory's own picture: a needle and its thread. */
export const logoSvg = `
<svg xmlns="http://www.w3.org/2000/svg" width="480" height="480" viewBox="0 0 480 480">
  <defs><linearGradient id="red" x2="1" y2="1">
    <stop stop-color="#FF7A66"/><stop offset="1" stop-color="#D93A3A"/>
  </linearGradient></defs>
  <rect width="480" height="480" fill="url(#red)"/>
  <g fill="none" stroke="#fff" stroke-linecap="round">
    <path d="M92 330 C150 250 190 390 250 320 S330 180 250 150 S150 240 240 262 S372 236 352 132" stroke-width="11"/>
    <path d="M352 150 L352 100 C352 84 376 84 376 100 L376 150 L364 380 Z" fill="#fff" stroke-width="4"/>
    <path d="M364 106 L364 134" stroke="#D93A3A" stroke-width="9"/>
  </g>
</svg>`
