import {useNavigation} from '@react-navigation/native'
import {ScrollView} from 'react-native'
import {Footer} from '@/component/basics/footer'
import {Page} from '@/component/basics/page'
import {PrimaryButton} from '@/component/basics/primary-button'
import {BillListItemView} from '@/component/lists/bill-list-item-view'
import {SearchBar} from '@/component/lists/search-bar'
import {NavigationHeader} from '@/component/screens/navigation-header'
import type {ScreenNavigation} from '@/component/screens/screen'

const plan = {
  client: '王小明 示例服饰',
  no: 'SC2301010001',
  style: 'A1001 圆领卫衣',
  day: '2023-03-20',
  num: '600 / 0',
}

/** How fabric could be bought for several plans at once. Its cards are examples. */
export function BatchPurchaseScreen() {
  const navigation = useNavigation() as unknown as ScreenNavigation
  return (
    <Page>
      <NavigationHeader titleItem="批量采购" />
      <SearchBar filterHidden placeholder="输入款式名称、编号搜索" />
      <ScrollView>
        {[1, 2].map(place => (
          <BillListItemView
            key={place}
            data={plan}
            showCheck
            isChecked
            rowConfigs={[
              {type: 'boldValue', key: 'client'},
              {type: 'billno', title: '生产批次', key: 'no'},
              {type: 'normal', title: '款式', key: 'style'},
              {type: 'normal', title: '交期', key: 'day'},
              {type: 'normal', title: '下单/完成', key: 'num'},
            ]}
          />
        ))}
      </ScrollView>
      <Footer>
        <PrimaryButton
          title="发起采购"
          onPress={() => navigation.push('BatchPurchaseDetailScreen')}
          containerStyle={{flex: 1}}
        />
      </Footer>
    </Page>
  )
}
