/*
 * Draws materials as SVG from fixed shapes, one drawing for each kind of swatch. The drawings are
 * finished strings made once when the module loads; swatchSvg picks one and passes it with a
 * colour to pictureOf, which the garment pictures share. Their coordinates are absolute, so a
 * shape can't be moved without shifting its details along with it.
 */
import {each, pictureOf} from './garments'

/** Simple drawings of what garments are made of. */
export type Swatch = 'yarn' | 'cloth' | 'rib' | 'zip' | 'button' | 'label' | 'tag' | 'bag'

/**
 * The outline shared by the shapes. It is black at a quarter opacity, so it shows as a darker rim
 * on whatever colour lies beneath.
 */
const edge = 'stroke="#000" stroke-opacity=".25" stroke-width="3"'

/** A folded length of cloth. */
const folded = (pattern: string) => `
  <path d="M112 214 L420 150 L508 330 L204 424 Z" fill="COLOR" ${edge}/>
  <path d="M112 214 L420 150 L508 330 L204 424 Z" fill="${pattern}"/>
  <path d="M204 424 L508 330 L512 372 L210 470 Z" fill="COLOR" ${edge}/>
  <path d="M204 424 L508 330 L512 372 L210 470 Z" fill="#000" fill-opacity=".18"/>
  <path d="M112 214 L204 424 L210 470 L114 252 Z" fill="COLOR" ${edge}/>
  <path d="M112 214 L204 424 L210 470 L114 252 Z" fill="#000" fill-opacity=".3"/>`

/**
 * The word COLOR marks where the swatch's colour belongs and must stay as written. The patterns
 * #knit and #rib aren't defined in these strings, so the picture around them has to supply them.
 * The button is drawn three times from x, y and radius: with r 104 the inner ring has 74.88, and
 * the holes sit 20.8 from the centre along both axes. There i % 2 picks the side and i < 2 the
 * row, which gives four corners. In the tag, i % 3 makes every third bar twice as thick.
 */
const drawings: Record<Swatch, string> = {
  yarn: `
    <ellipse cx="300" cy="310" rx="178" ry="166" fill="COLOR"/>
    ${each(9, i => `<path d="M${140 + i * 8} ${230 + i * 22} Q300 ${110 + i * 30} ${462 - i * 6} ${250 + i * 20}" fill="none" stroke="#000" stroke-opacity=".16" stroke-width="5"/>`)}
    ${each(8, i => `<path d="M${186 + i * 30} 168 Q${120 + i * 46} 320 ${200 + i * 28} 458" fill="none" stroke="#fff" stroke-opacity=".2" stroke-width="5"/>`)}
    <path d="M420 430 Q520 470 470 512 T540 530" fill="none" stroke="COLOR" stroke-width="8" stroke-linecap="round"/>`,
  cloth: folded('url(#knit)'),
  rib: folded('url(#rib)'),
  zip: `
    <path d="M214 70 H286 V530 H214 Z M314 70 H386 V530 H314 Z" fill="COLOR"/>
    ${each(30, i => `<path d="M${i % 2 ? 284 : 294} ${84 + i * 15} h22" stroke="#C9A25B" stroke-width="8"/>`)}
    <path d="M278 210 h44 l8 46 h-60 Z" fill="#D8B46A" ${edge}/>
    <rect x="288" y="252" width="24" height="84" rx="10" fill="#E3C27C" ${edge}/>`,
  button: [
    [214, 232, 104],
    [392, 330, 92],
    [226, 424, 76],
  ]
    .map(
      ([x = 0, y = 0, r = 0]) => `
    <circle cx="${x}" cy="${y}" r="${r}" fill="COLOR" ${edge}/>
    <circle cx="${x}" cy="${y}" r="${r * 0.72}" fill="#fff" fill-opacity=".14" ${edge}/>
    ${each(4, i => `<circle cx="${x + (i % 2 ? 1 : -1) * r * 0.2}" cy="${y + (i < 2 ? 1 : -1) * r * 0.2}" r="${r * 0.09}" fill="#000" fill-opacity=".7"/>`)}`,
    )
    .join(''),
  label: `
    <path d="M120 220 H480 V380 H120 Z" fill="COLOR" ${edge}/>
    <path d="M136 236 H464 M136 364 H464" stroke="#fff" stroke-opacity=".6" stroke-width="3" stroke-dasharray="9 7"/>
    <text x="300" y="318" fill="#fff" font-size="54" font-family="sans-serif" font-weight="700" text-anchor="middle" letter-spacing="8">NANKOU</text>`,
  tag: `
    <path d="M300 78 Q360 110 330 170" fill="none" stroke="#8C6B4A" stroke-width="5"/>
    <path d="M206 190 L252 140 H348 L394 190 V500 H206 Z" fill="COLOR" ${edge}/>
    <circle cx="300" cy="178" r="14" fill="#fff" ${edge}/>
    <path d="M240 260 H360 M240 296 H330 M240 332 H350" stroke="#000" stroke-opacity=".35" stroke-width="8"/>
    ${each(14, i => `<path d="M${242 + i * 9} 400 v56" stroke="#000" stroke-width="${i % 3 ? 3 : 6}"/>`)}`,
  bag: `
    <path d="M150 130 H450 V500 H150 Z" fill="#fff" fill-opacity=".55" ${edge}/>
    <path d="M150 130 H450 V186 H150 Z" fill="#fff" fill-opacity=".7" ${edge}/>
    <path d="M180 210 L230 480 M250 200 L270 300" stroke="#fff" stroke-width="14" stroke-opacity=".8"/>
    <path d="M232 260 Q300 300 368 260 L398 290 V440 H202 V290 Z" fill="COLOR" fill-opacity=".8"/>`,
}

/**
 * Shading lies over the colour as half-transparent black or white, so a single drawing serves
 * light and dark colours alike.
 */
export const swatchSvg = (swatch: Swatch, color: string) => pictureOf(drawings[swatch], color)
