import {useNavigation} from '@react-navigation/native'
import {observer} from 'mobx-react-lite'
import {Card} from '@/component/basics/card'
import {Page} from '@/component/basics/page'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {ReadCodes, ScanFrame, useScan} from '@/component/screens/scan-camera'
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
export const ScanScreen = withLocalStore(
  observer(() => {
    const {store, navigation, params} = useAt<TicketStore>()
    const here = useNavigation()
    const scan = useScan({
      async read(code, inTurn) {
        const bundle = await store.bundleOf(code)
        await inTurn()
        const take = handlerOf(params.onBarCodeRead)
        if (take) take(bundle)
        else if (bundle) navigation.push('ProcessTrackScreen', {id: bundle.id})
        else throw new Error('无效的菲票')
        return undefined
      },
      // One track at a time: the next ticket's follows when the user comes back.
      isHeld: () => !here.isFocused(),
      logLine: ({text}) => `scanresult ${text}`,
    })
    return (
      <Page>
        <NavigationHeader titleItem="扫一扫" />
        <ScanFrame scan={scan}>
          {scan.codes.length > 0 && (
            <Card>
              <ReadCodes scan={scan} />
            </Card>
          )}
        </ScanFrame>
      </Page>
    )
  }),
  TicketStore,
)
