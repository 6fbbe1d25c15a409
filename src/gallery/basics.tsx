/*
 * One screen of buttons that open the dialogs: alerts, a confirmation, an input, an action sheet
 * and the busy indicator. Each button comes from an entry in a table of actions, and most entries
 * wait for the dialog's answer and show it in a Toast.
 */
import {View} from 'react-native'
import {Footer} from '@/component/basics/footer'
import {Page} from '@/component/basics/page'
import {PrimaryButton} from '@/component/basics/primary-button'
import {ActionSheet} from '@/component/dialogs/action-sheet'
import {AlertModal, alert, alertConfirm, alertInput} from '@/component/dialogs/alert'
import {busy} from '@/component/dialogs/busy'
import {Toast} from '@/component/dialogs/toast'
import {SearchBar} from '@/component/lists/search-bar'
import {NavigationHeader} from '@/component/screens/navigation-header'
import type {Examples} from './frame'

/**
 * Stands in for slow work: a promise that resolves with no value after ms milliseconds.
 */
const pause = (ms: number) => new Promise<void>(resolve => setTimeout(resolve, ms))

/**
 * The key serves as both button title and React key, and buttons appear in the order written here.
 * Adding an entry is enough to add a button.
 */
const actions: Record<string, () => unknown> = {
  提示: () => alert('库存不足，请先入库'),
  确认: async () => Toast.show((await alertConfirm('确认作废吗?')) ? '已作废' : '未作废'),
  // The template string turns whatever the dialog answers into text, so even an undefined answer
  // reaches Toast as a string.
  输入: async () => Toast.show(`${await alertInput({title: '输入数量', keyboardType: 'numeric'})}`),
  三个选择: () =>
    AlertModal.alert({
      title: '打印',
      message: '选择打印方式',
      buttons: [{text: '打印'}, {text: '打印PDF'}, {text: '取消'}],
    }),
  菜单: async () =>
    Toast.show(
      `${await ActionSheet.showActionSheetWithOptions({title: '请先选择原料类型', options: ['布料', '面纱']})}`,
    ),
  // busy is given a function rather than a promise, so the 800 ms start when busy calls it, not
  // before.
  忙: () => busy(() => pause(800), {success: '操作成功!'}),
  // The rejected promise is also created inside the function, so it does not exist until busy has
  // called for it and can handle it.
  失败: () => busy(() => Promise.reject(new Error('网络不可用，请检查网络后重试'))),
}

export const basics: Examples = {
  弹窗: () => (
    <Page>
      <NavigationHeader titleItem="弹窗" />
      <SearchBar placeholder="输入款号、名称搜索" />
      <View style={{padding: 12, gap: 12}}>
        {Object.entries(actions).map(([title, onPress]) => (
          <PrimaryButton key={title} plain title={title} onPress={onPress} />
        ))}
      </View>
      <Footer>
        <PrimaryButton plain title="存草稿" containerStyle={{flex: 1}} />
        <PrimaryButton title="保存" containerStyle={{flex: 2}} />
      </Footer>
    </Page>
  ),
}
