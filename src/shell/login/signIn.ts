import {Keyboard} from 'react-native'
import {AlertModal, alert} from '@/component/dialogs/alert'
import {busy} from '@/component/dialogs/busy'
import type {LoginStore} from './loginStore'

export async function requestCode(store: LoginStore) {
  Keyboard.dismiss()
  if (!store.mobile) return alert('请输入手机号')
  if (store.missingServer) return alert(store.missingServer)
  await busy(store.getSMSCode)
}

/** `wait` ends with the login screen: what else is told and asked then keeps nobody from his work. */
export async function signIn(store: LoginStore, wait: typeof busy) {
  if (!store.canLogin) return
  Keyboard.dismiss()
  if (!store.serviceIsRead) await askForConsent(store)
  if (!store.serviceIsRead) return
  if (store.missingInput) return alert(store.missingInput)
  const work = async () => {
    await store.doLogin()
    await store.saveDeviceInfo()
  }
  await wait(work, {letsTouch: false})
}

const askForConsent = (store: LoginStore) =>
  AlertModal.alert({
    title: '服务协议及隐私操作',
    message: '为了更好地保障您的合法权益，请您阅读并同意以下协议\n《隐私政策》和《服务协议》',
    maskClosable: false,
    buttons: [{text: '不同意'}, {text: '同意', onPress: () => store.change({serviceIsRead: true})}],
  })
