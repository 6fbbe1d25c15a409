import {tsc} from 'print-module/engine/commands/tsc'

const colors = ['藏青', '米白', '卡其', '酒红']
const sizes = ['S', 'M', 'L', 'XL', 'XXL']

/** Bundles of a cut, 60 × 40 mm each. */
export const labels = (count: number) =>
  Array.from({length: count}, (_, i) => {
    const number = `A2301-${String(i + 1).padStart(3, '0')}`
    return [
      tsc.size(60, 40),
      tsc.gap(2),
      tsc.cls(),
      tsc.text(24, 24, '男士长袖衬衫', 2, 2),
      tsc.text(24, 104, `颜色 ${colors[i % colors.length]}`),
      tsc.text(24, 144, `尺码 ${sizes[i % sizes.length]}`),
      tsc.text(24, 184, '数量 30件'),
      tsc.text(24, 256, number),
      tsc.drawQrcode(312, 112, 'M', 6, 'A', 0, number),
      tsc.print(),
    ].join('')
  })
