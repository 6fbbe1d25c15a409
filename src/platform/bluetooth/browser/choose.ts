/** Opens the browser's own list of devices. Answers nothing when the user closes it. */
export async function choose<Device>(open?: () => Promise<Device>): Promise<Device | undefined> {
  // Without encryption no browser offers any.
  if (!open && globalThis.isSecureContext === false) throw new Error('网页地址以https://开头时才能连接蓝牙打印机')
  if (!open) throw new Error('此浏览器不能连接蓝牙打印机，请使用新版的 Chrome 或 Edge')
  try {
    return await open()
  } catch (error: any) {
    if (error.name === 'NotFoundError') return undefined
    throw new Error('浏览器没有打开设备列表，请再次点击搜索', {cause: error})
  }
}

export const notChosen = () => new Error('请先搜索并选择打印机')

/** A browser's own messages are for developers. */
export const failWith = (message: string) => (cause: unknown) => {
  throw new Error(message, {cause})
}
