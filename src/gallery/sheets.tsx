import dayjs from 'dayjs'
import {View} from 'react-native'
import {Card} from '@/component/basics/card'
import {Page} from '@/component/basics/page'
import {PrimaryButton} from '@/component/basics/primary-button'
import {Chips} from '@/component/basics/tag'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {Toast} from '@/component/dialogs/toast'
import {chooseRow, imageRow, inputRow, panelRow, plannedRow} from '@/component/forms/form-store'
import {EditStore} from '@/component/screens/edit-screen'
import {editSheet} from '@/component/screens/edit-sheet'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {NetErrorType, QXError} from '@/core/request/errors'
import {store} from '@/core/store'
import type {Examples} from './frame'

const plan = {id: 7, ver: 1, client: {id: 3, name: '杭州云裳服饰'}, due: '2027-01-18', remark: '领口走线要平'}

/** A record that somebody else changes while it is open. */
@store
class PlanHeaderStore extends EditStore<'clientId' | 'due' | 'sizes' | 'remark' | 'attachmentDocId', typeof plan> {
  protected rows(plan?: {client: {id: number; name: string}; due: string; remark: string}) {
    return [
      chooseRow('clientId', '客户', plan?.client ?? {}, {showClear: true}),
      plannedRow('due', '交货日期', plan?.due, {isRequired: true}),
      panelRow('sizes', () => (
        <View style={{paddingHorizontal: r(12), paddingVertical: 8}}>
          <Chips names="S,M,L,XL" />
        </View>
      )),
      inputRow('remark', '备注', plan?.remark),
      imageRow('attachmentDocId', '附件详情', plan, {group: '2', maxNumberOFImage: 6}),
    ]
  }
  protected async read() {
    return {code: 0, data: {...plan, ver: 2, due: dayjs(plan.due).add(7, 'day').format('YYYY-MM-DD')}}
  }
  protected async write({jsonParam: {ver}}: {jsonParam: {ver: number}}) {
    if (ver < 2) throw new QXError({message: '数据已被修改', msgId: 'stale', type: NetErrorType.requestSettingError})
    return {code: 0, data: {val: plan.id}}
  }
}

const editPlan = editSheet(PlanHeaderStore, {
  title: '编辑',
  save: '确认',
  saved: '保存成功',
  above: () => (
    <Card style={{paddingHorizontal: r(12), paddingVertical: 10}}>
      <Txt bold>SC26120311 印花卫衣</Txt>
      <Txt size={12} figures color={DefaultTheme.colors.tertiaryInfoColor}>
        560 件，已裁 320 件
      </Txt>
    </Card>
  ),
})

function Sheets() {
  async function edit() {
    const saved = await editPlan({info: plan})
    Toast.show(saved ? '已保存' : '已关闭')
  }
  return (
    <Page>
      <NavigationHeader titleItem="弹层表单" />
      <View style={{padding: r(16)}}>
        <PrimaryButton title="编辑生产计划" onPress={edit} />
      </View>
    </Page>
  )
}

export const sheets: Examples = {弹层表单: Sheets}
