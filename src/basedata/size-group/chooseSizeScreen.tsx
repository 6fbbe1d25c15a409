import {Footer} from '@/component/basics/footer'
import {Page} from '@/component/basics/page'
import {PrimaryButton} from '@/component/basics/primary-button'
import {busy} from '@/component/dialogs/busy'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {addOn, useAt} from '@/component/screens/screen'
import {withLocalStore} from '@/core/inject'
import {GroupChoice} from '../groupChoice'
import {ChooseSizeStore, parts} from './chooseSizeStore'

/** Chooses a style's size group and which of its sizes the style has. */
function ChooseSize() {
  const {store, navigation, params, close} = useAt<ChooseSizeStore>()
  async function add() {
    const added = await addOn(navigation, {screen: 'SizeGroupDetailScreen'})
    if (added) await busy(() => store.chooseAdded(added.id))
  }
  async function confirm() {
    const handOver = async () => params.completionHandler?.(store.selectedItem)
    if (await busy(handOver, {quiet: true})) close()
  }
  return (
    <Page>
      <NavigationHeader titleItem="选择尺码" />
      <GroupChoice
        store={store}
        given={{...params, selectedIds: parts(params.selectedIds)}}
        nothing={store.canAdd ? '还没有尺码组，请先新增' : '还没有尺码组，请先到工作台的“成衣尺码”中添加'}
      />
      <Footer>
        {store.canAdd && <PrimaryButton title="新增" plain onPress={add} containerStyle={{width: 96}} />}
        <PrimaryButton title="确认选择" onPress={confirm} containerStyle={{flex: 1}} />
      </Footer>
    </Page>
  )
}

export const ChooseSizeScreen = withLocalStore(ChooseSize, ChooseSizeStore)
