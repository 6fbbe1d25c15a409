/*
 * Three ways to build form screens. The supplier form describes its fields as data in a store, and
 * FormEditView draws them in groups. The planning screen writes out each row by hand and keeps the
 * values in its own useState. The process list wraps rows in swipe actions and removes them from
 * local state. Nothing is sent anywhere: saving only reads the form's parameters under the busy
 * indicator.
 */
import {observer} from 'mobx-react-lite'
import {useState} from 'react'
import {View} from 'react-native'
import {Card} from '@/component/basics/card'
import {Footer} from '@/component/basics/footer'
import {Group} from '@/component/basics/group'
import {Page} from '@/component/basics/page'
import {PrimaryButton} from '@/component/basics/primary-button'
import {SectionHeading} from '@/component/basics/section-heading'
import {TextButton} from '@/component/basics/text-button'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {DropdownMenu} from '@/component/choosers/dropdown-menu'
import {busy} from '@/component/dialogs/busy'
import {Toast} from '@/component/dialogs/toast'
import {pickDate} from '@/component/forms/date-picker'
import {FormEditCell} from '@/component/forms/form-edit-cell'
import {FormEditView} from '@/component/forms/form-edit-view'
import {type FormItemFields, FormStore, GoodsFormItemType} from '@/component/forms/form-store'
import {InputValidatorType} from '@/component/forms/validated-input'
import {SwipeRow} from '@/component/lists/swipe-row'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {DateUtils} from '@/core/date'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {store} from '@/core/store'
import {KeyboardScroll} from '@/platform/keyboard-scroll'
import type {Examples} from './frame'

const {colors} = DefaultTheme
/**
 * Short names for the types used in the rows below. switch is missing because it is a reserved
 * word and cannot be a variable name, so that row writes GoodsFormItemType.switch in full.
 */
const {input, choose, date, text, image, quickChoose, action} = GoodsFormItemType

/**
 * Holds the fields and values of the supplier form. The screen below gets its instance through
 * withLocalStore and useLocalStore.
 */
@store
class SupplierForm extends FormStore {
  /**
   * Describes the fields as plain data and then turns them into form items. Each group string must
   * have an entry in titles, or its heading is blank. For 结算方式 the options get ids 1, 2 and 3 from
   * their place, so the preset paramValue 2 stands for 月结; reordering the names would change what
   * 2 means.
   */
  onCreate() {
    const rows: FormItemFields[] = [
      {key: 'code', title: '供应商编号', type: text, value: 'GYS0027', group: '1'},
      {key: 'name', title: '供应商名称', type: input, isRequired: true, value: '绍兴锦绣纺织有限公司', group: '1'},
      {key: 'linkMan', title: '联系人', type: input, group: '1'},
      {key: 'mobile', title: '手机号码', type: input, keyboardType: 'phone-pad', group: '1'},
      {
        key: 'providerId',
        title: '上级供应商',
        type: choose,
        dataKey: 'fabricprovider',
        showClear: true,
        group: '1',
      },
      {
        key: 'settle',
        title: '结算方式',
        type: quickChoose,
        isRequired: true,
        paramValue: 2,
        quickChooseData: ['现结', '月结', '季结'].map((title, place) => ({id: place + 1, title})),
        group: '2',
      },
      {key: 'begin', title: '合作日期', type: date, isRequired: true, value: '2026-12-03', group: '2'},
      {
        key: 'rate',
        title: '税率',
        type: input,
        keyboardType: 'decimal-pad',
        validatorType: InputValidatorType.zeroToOne,
        value: '0.13',
        group: '2',
      },
      {
        key: 'card',
        title: '银行卡号',
        type: input,
        keyboardType: 'number-pad',
        validatorType: InputValidatorType.numString,
        value: '0012 3300 4521',
        group: '2',
      },
      {key: 'open', title: '启用', type: GoodsFormItemType.switch, paramValue: true, group: '2'},
      {key: 'address', title: '收货地址', type: action, onValueClick: () => Toast.show('打开地址'), group: '2'},
      {key: 'imgIds', title: '营业执照', type: image, value: [], group: '2'},
    ]
    // Plain descriptions become form items here, in the order listed. getFormItem is passed as a
    // bare reference, so it is called without form in front of it and also receives the index and
    // the array from map.
    this.mainItems = rows.map(this.getFormItem)
  }
}

/**
 * Headings by group. The numeric keys are strings at run time, so they match the group '1' and '2'
 * set on the fields.
 */
const titles: Record<string, string> = {1: '基本信息', 2: '结算'}

/**
 * Joins the screen to its store class. observer lets it redraw when observable values it reads
 * change. renderGroup puts a coloured gap before every group except '1', which opens the card and
 * needs none above it.
 */
const Supplier = withLocalStore(
  observer(() => {
    // The save button reads form.params inside an async function, at the moment of the press. It
    // therefore gets the current values, and an error thrown while reading them becomes a
    // rejection that busy receives instead of an exception in the press handler.
    const form = useLocalStore<SupplierForm>()
    return (
      <Page>
        <NavigationHeader titleItem="新增供应商" />
        <KeyboardScroll style={{flex: 1}} keyboardShouldPersistTaps="handled">
          <Card>
            <FormEditView
              store={form}
              renderGroup={({group = ''}) => (
                <>
                  {group !== '1' && <View style={{height: 8, backgroundColor: colors.primaryGroupBackgroundColor}} />}
                  <Txt bold style={{paddingHorizontal: r(12), paddingTop: 12, paddingBottom: 4}}>
                    {titles[group]}
                  </Txt>
                </>
              )}
            />
          </Card>
        </KeyboardScroll>
        <Footer>
          <PrimaryButton
            title="保存"
            containerStyle={{flex: 1}}
            onPress={() => busy(async () => form.params, {success: '保存成功!'})}
          />
        </Footer>
      </Page>
    )
  }),
  SupplierForm,
)

/** Rows of a screen that keeps its values itself. */
function Rows() {
  // Kept as text, not as a number, so that half-typed input such as '12.' and the zero in '12.50'
  // survive. The 清空 button sets it to an empty string.
  const [price, setPrice] = useState('12.50')
  // Also text, and not a whole number at the start, while its row uses the int validator.
  const [layers, setLayers] = useState('3.5')
  // Set from the second argument of the menu's onSelect, the option's text; the position that
  // comes first is ignored.
  const [season, setSeason] = useState('春夏')
  // A date string rather than a Date: it is shown as it stands and passed to pickDate as the day
  // to start from.
  const [due, setDue] = useState('2027-01-18')
  return (
    <Page>
      <NavigationHeader titleItem="生产计划" />
      <KeyboardScroll style={{flex: 1}} keyboardShouldPersistTaps="handled">
        <Group title="基本信息">
          <FormEditCell title="生产批次" value="SC26120311" type="text" />
          <FormEditCell title="客户" isRequired onValueClick={() => Toast.show('选择客户')} />
          <FormEditCell
            title="交货日期"
            isRequired
            value={due}
            onValueClick={async () => {
              // The picker is awaited and given the current due date, so it opens in relation to
              // what the row shows.
              const day = await pickDate('交货日期', due)
              // An empty result leaves the old date alone. A chosen day is turned back into a
              // string first, because the row and the next pickDate call both use text.
              if (day) setDue(DateUtils.stringFromDate(day))
            }}
          />
          <FormEditCell
            title="季节"
            value={
              <DropdownMenu options={['春夏', '秋冬', '四季']} onSelect={(_, chosen) => setSeason(chosen)}>
                <Txt size={15}>{season}</Txt>
              </DropdownMenu>
            }
          />
          <FormEditCell
            title="备注"
            type="text"
            value="领口走线要平，洗水唛钉在左侧缝，距下摆 8 公分；每打一包，配色装箱"
          />
        </Group>
        <SectionHeading title="报价">
          <TextButton title="清空" onPress={() => setPrice('')} />
        </SectionHeading>
        <Group title="数量与价格">
          <FormEditCell
            title="加工单价"
            type="input"
            keyboardType="decimal-pad"
            validatorType={InputValidatorType.money}
            value={price}
            subValue="元/件"
            onInput={setPrice}
          />
          <FormEditCell
            title="拉布层数"
            type="input"
            isRequired
            keyboardType="number-pad"
            validatorType={InputValidatorType.int}
            value={layers}
            onInput={setLayers}
          />
          <FormEditCell title="损耗率" type="input" disabled value="3" subValue="%" />
          <FormEditCell
            title="面料"
            value="32支精梳棉"
            subValue="白色"
            onValueClick={() => Toast.show('选择面料')}
            swipeBtnItems={[{text: '删除', type: 'delete', onPress: () => Toast.show('已删除')}]}
          />
        </Group>
      </KeyboardScroll>
    </Page>
  )
}

/**
 * Starting rows of the swipe demo. The name is both the React key and what deletion compares, so
 * names must be distinct; with two alike, deleting one would remove both.
 */
const processes = ['裁剪', '印花', '车缝', '锁眼', '后整']

/**
 * Each row offers 停用, which has its own onPress, and 删除, which has none; removal is done in
 * onSwipeItemClick on the row. Deleting 印花 keeps the other four in their order.
 */
function SwipeRows() {
  // Starts from the shared constant but never changes it, since filter returns a new array. A
  // newly mounted screen therefore shows all five processes again.
  const [rows, setRows] = useState(processes)
  return (
    <Page>
      <NavigationHeader titleItem="工序" />
      <View style={{flex: 1}}>
        {rows.map(name => (
          <Card key={name}>
            <SwipeRow
              rightItems={[
                {text: '停用', backgroundColor: colors.swipeYellowColor, onPress: () => Toast.show(`已停用${name}`)},
                {text: '删除', type: 'delete'},
              ]}
              onSwipeItemClick={() => setRows(rows.filter(row => row !== name))}
            >
              <FormEditCell title={name} value="1.20 元/件" onItemClick={() => Toast.show(`打开${name}`)} />
            </SwipeRow>
          </Card>
        ))}
      </View>
    </Page>
  )
}

export const forms: Examples = {整张表单: Supplier, 表单行: Rows, 左滑操作: SwipeRows}
