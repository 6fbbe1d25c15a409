import {Page} from '@/component/basics/page'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {ScanCamera, useScan} from '@/component/screens/scan-camera'
import {handlerOf, useAt} from '@/component/screens/screen'
import {ProduceApi} from '@/core/api'
import {withLocalStore} from '@/core/inject'
import {store} from '@/core/store'

@store
class TicketStore {
  constructor(private produceApi: ProduceApi) {}

  async bundleOf(shortLink: string) {
    const {data} = await this.produceApi.packageInfo({shortLink})
    return data
  }
}

/** Opens the track of the bundle whose ticket is read, or hands the bundle to the route's `onBarCodeRead`. */
export const ScanScreen = withLocalStore(() => {
  const {store, navigation, params} = useAt<TicketStore>()
  const scan = useScan({
    async read(code) {
      const bundle = await store.bundleOf(code)
      const take = handlerOf(params.onBarCodeRead)
      if (take) take(bundle)
      else if (bundle) navigation.push('ProcessTrackScreen', {id: bundle.id})
      else throw new Error('无效的菲票')
      return undefined
    },
    alerts: true,
    logLine: ({text}) => `scanresult ${text}`,
  })
  return (
    <Page>
      <NavigationHeader titleItem="扫一扫" />
      <ScanCamera scan={scan} />
    </Page>
  )
}, TicketStore)
