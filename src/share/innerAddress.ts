import {alert} from '@/component/dialogs/alert'

/** Of a network at home, or of the machine itself: nobody outside gets there. */
const inner =
  /^https?:\/\/(localhost|127\.|10(\.\d+){3}(?=[:/]|$)|192\.168\.|172\.(1[6-9]|2\d|3[01])\.|169\.254\.|\[(::1|f[cd]|fe80)|[\w-]+(\.(local|lan|home|internal))?(?=[:/]|$))/i

export const isInner = (url = '') => inner.test(url)

export const innerNotice =
  '这个链接只能在工厂的网络里打开。要让外面的客户和加工厂也能打开，请管理员在服务器上设置对外地址。'

let isTold = false

/** Whoever sends such a link hears it once, when it is out. */
export async function tellOfInner(url?: string) {
  if (isTold || !isInner(url)) return
  isTold = true
  await alert(innerNotice)
}
