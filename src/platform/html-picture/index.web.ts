import type {PictureOfHtml} from './htmlPicture'

/** The page runs no scripts of its own. */
export const pictureOfHtml: PictureOfHtml = async (html, {width, height}) => {
  const frame = document.createElement('iframe')
  frame.sandbox.add('allow-same-origin')
  frame.inert = true
  Object.assign(frame.style, {
    position: 'fixed',
    left: '-1000px',
    width: `${width}px`,
    height: `${height}px`,
    border: '0',
  })
  const loaded = new Promise(resolve => {
    frame.onload = resolve
  })
  frame.srcdoc = html
  document.body.append(frame)
  try {
    await loaded
    const page = frame.contentDocument?.body
    if (!page) throw new Error('分享卡片无法生成')
    const {default: draw} = await import('html2canvas-pro').catch(cause => {
      throw new Error('分享卡片无法生成，请检查网络后重试', {cause})
    })
    const canvas = await draw(page, {width, height, scale: 2, logging: false})
    return canvas.toDataURL('image/jpeg', 0.8)
  } finally {
    frame.remove()
  }
}
