import type {CoverProps} from './cover'

const [pageWidth, pageHeight] = [420, 336]

/** The page of a card, drawn smaller. It runs no script and reaches nothing of the app. */
export const Cover = ({html, width}: CoverProps) => (
  <div style={{width, height: (width / pageWidth) * pageHeight, overflow: 'hidden'}}>
    <iframe
      title="卡片图片"
      sandbox=""
      srcDoc={html}
      style={{
        width: pageWidth,
        height: pageHeight,
        border: 0,
        transform: `scale(${width / pageWidth})`,
        transformOrigin: '0 0',
        pointerEvents: 'none',
      }}
    />
  </div>
)
