import ScanLine from 'lucide-react-native/icons/scan-line'
import {DividerLineH} from '@/component/basics/divider-line'
import {IconButton} from '@/component/basics/icon-button'
import {Page} from '@/component/basics/page'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {RefreshListView} from '@/component/lists/refresh-list-view'
import {SortSearchFilterBar} from '@/component/lists/sort-search-filter-bar'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {PictureLine} from '../picker/pictureLine'

const {colors} = DefaultTheme
const nothing = () => {}

/** How a style picker looks, with sample rows. Styles are picked in `MatManageScreen`. */
export const MatSelectScreen = () => (
  <Page>
    <NavigationHeader
      titleItem="选择款号"
      rightItem={<IconButton icon={ScanLine} label="扫码" size={20} onPress={nothing} />}
    />
    <SortSearchFilterBar
      sortSource={['默认排序']}
      sortHandler={nothing}
      searchHandler={nothing}
      filterView={<Page>{null}</Page>}
    />
    <RefreshListView
      data={[1, 2, 3]}
      keyExtractor={String}
      style={{backgroundColor: colors.primaryBackgroundColor}}
      renderItem={() => (
        <>
          <PictureLine
            title="A039485  雪纺条纹衬衫"
            details={['颜色：红色，黄色，蓝色', '尺码：S,M,L']}
            corner={
              <Txt size={12} figures color={colors.secondaryInfoColor}>
                成本价
                <Txt size={12} color={colors.priceColor}>
                  {' ¥89.00'}
                </Txt>
              </Txt>
            }
          />
          <DividerLineH style={{marginLeft: 90}} />
        </>
      )}
    />
  </Page>
)
