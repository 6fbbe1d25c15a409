/** A sentence for the user. Where the system asks him no more, `open` leads to its settings. */
export type CameraTrouble = {why: string; open?: () => Promise<unknown>}

/** A code as the camera has read it, and its kind: "qr", "code128". */
export type CodeRead = {text: string; type: string}

/** A camera's picture, in which codes of every kind are read. It fills the view that it stands in. */
export type CodeCameraProps = {
  /** Otherwise the camera is off. */
  isActive: boolean
  /** Called several times a second while a code is in sight. */
  onRead: (read: CodeRead) => void
  /** There is no camera, or it may not be used. */
  onMissing: (trouble: CameraTrouble) => void
}

/** By the name of the error that a browser gives. */
export const troubles = {
  NotFoundError: '没有可用的摄像头',
  NotAllowedError: '未允许使用摄像头，请在设置中开启',
  other: '摄像头无法使用',
}

/** Trying again doesn't help there. */
export const needsHttps = '网页地址以https://开头时才能使用摄像头'
