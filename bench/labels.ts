/** How many labels are built a second: Chinese texts, a QR code, and the whole as the transports take it. */
import {toBase64, toGb18030} from '../print-module/engine/bytes'
import {tsc} from '../print-module/engine/commands/tsc'

const seconds = 2

const label = (number: number) => [
  tsc.size(60, 40),
  tsc.gap(2),
  tsc.direction(),
  tsc.reference(30, 30),
  tsc.cls(),
  tsc.text(0, 0, '加厚连帽卫衣', 2, 2),
  tsc.text(0, 60, `款号 A${number}`),
  tsc.text(0, 90, '颜色 藏青  尺码 XL'),
  tsc.text(0, 120, '数量 24 件  第 3 扎'),
  tsc.drawQrcode(300, 60, 'M', 5, 'A', 0, `https://example.com/t/${number}`),
  tsc.print(),
]

const end = performance.now() + seconds * 1000
let [count, length] = [0, 0]
while (performance.now() < end) length += toBase64(toGb18030(label(count++).join(''))).length
console.log(`${Math.round(count / seconds)} labels a second, ${Math.round(length / count)} characters of base64 each`)
