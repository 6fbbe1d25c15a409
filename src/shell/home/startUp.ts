import {useNavigation} from '@react-navigation/native'
import {reaction} from 'mobx'
import {useEffect} from 'react'
import {Platform} from 'react-native'
import {messageOf} from '@/component/dialogs/busy'
import {useFresh} from '@/component/screens/screen/useFresh'
import {useReading} from '@/component/screens/screen/useReading'
import {initSDK} from '@/core/crash'
import {PRODUCT_ENVIRONMENT} from '@/core/env'
import {useGlobalData} from '@/core/inject'
import {UpgradeModal, upgradeHere} from '@/mine/upgrade'
import {onBack} from '@/platform/back'
import {SpeechSynthesizer} from '@/platform/speech'
import {AppPrintSvc} from '@/print/appPrintSvc'
import {ShareSvc} from '@/share/shareSvc'
import {MessageSvc} from '@/shell/push/messageSvc'
import type {HomeStore} from './homeStore'
import {NoticeQueue} from './noticeQueue'

/** In milliseconds. */
const whenUsable = 300

/** What a signed-in user's app does by itself. It runs anew whenever the main app is shown. Answers how to load it all. */
export function useStartUp(store: HomeStore) {
  const navigation = useNavigation()
  const refreshAll = useRefreshAll(store)
  useEffect(() => {
    qxlog(`当前环境: ${PRODUCT_ENVIRONMENT}`)
    initSDK()
    refreshAll()
    const stopBack =
      Platform.OS === 'android' ? keepInApp(() => navigation.canGoBack() && navigation.goBack()) : undefined
    // The first plans are asked for before the parameter is known.
    const stopWatching = reaction(
      () => store.planFlags,
      () => store.fetchProducePlan().catch(error => qxlog(`fetchProducePlan: ${messageOf(error)}`)),
    )
    const timer = setTimeout(() => startServices(store), whenUsable)
    return () => {
      clearTimeout(timer)
      stopWatching()
      stopBack?.()
    }
  }, [])
  return refreshAll
}

/** What nobody waits for: by then the first screen has been drawn and can be used. */
function startServices(store: HomeStore) {
  useGlobalData(MessageSvc).start()
  SpeechSynthesizer.setUp()
  useGlobalData(ShareSvc).initAfterAgreePrivacyAgreement()
  if (!store.userStore.isReviewer) showNotices(store)
  const printSvc = useGlobalData(AppPrintSvc)
  printSvc.setBlePrintConfig()
  printSvc.getConfigAndSyncPrinterMac()
}

/** Plans, stock, what is late and what clients wait for. */
export const useFreshFigures = (store: HomeStore) =>
  useFresh(hasChanged => {
    if (hasChanged) qxlog('==========emitterFetchProducePlan')
    refreshFigures(store)
  })

/** Nobody has asked for it: what fails keeps its old figures, and a line says so. */
export function refreshFigures(store: HomeStore) {
  const {fetchProducePlan, fetchInvInfo, fetchOverdueData, fetchClientOrderListBySpu} = store
  const loads = [fetchProducePlan, fetchInvInfo, fetchOverdueData, fetchClientOrderListBySpu]
  return Promise.all(loads.map(load => load().catch(error => qxlog(`refreshFigures: ${messageOf(error)}`))))
}

/**
 * All six at once; the first failure is shown, the others go on and fill in what they bring. The tabs can be used
 * meanwhile: on a bad network that takes seconds.
 */
function useRefreshAll(store: HomeStore) {
  const read = useReading()
  const load = () =>
    Promise.all([
      store.fetchInvInfo(),
      store.fetchProducePlan(),
      store.fetchOverdueData(),
      store.fetchParams(),
      store.fetctPrintConfigs(),
      store.fetchClientOrderListBySpu(),
    ])
  return () => read(load, {letsTouch: true})
}

/** The back key goes back one screen; it never leaves the main app. What floats above the screens has had it before. */
const keepInApp = (goBack: () => void) =>
  onBack(() => {
    goBack()
    return true
  })

const asNotice = 1
const forced = 2

async function showNotices(store: HomeStore) {
  const queue = new NoticeQueue()
  try {
    const upgradeBean = upgradeHere((await store.loadAppUpgradeInfo())?.upgradeBean)
    if (upgradeBean && [asNotice, forced].some(method => method === upgradeBean.noticemethod))
      queue.add({key: 'Upgrade', show: onHidden => UpgradeModal.show(upgradeBean, onHidden)})
  } catch (error) {
    qxlog(`checkUpgrade: ${messageOf(error)}`)
  }
  queue.showNext()
}
