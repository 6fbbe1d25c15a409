import Trash2 from 'lucide-react-native/icons/trash-2'
import {observer} from 'mobx-react-lite'
import {StyleSheet, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {DividerLineH} from '@/component/basics/divider-line'
import {IconButton} from '@/component/basics/icon-button'
import {Press} from '@/component/basics/press'
import {SectionHeading} from '@/component/basics/section-heading'
import {TextButton} from '@/component/basics/text-button'
import {DefaultTheme, r} from '@/component/basics/theme'
import {OneLine, Txt} from '@/component/basics/txt'
import {StepperInput} from '@/component/forms/stepper-input'
import {QuantityGrid} from '@/component/quantities/quantity-grid'
import {editScreen} from '@/component/screens/edit-screen'
import {needing} from '@/component/screens/screen/needing'
import {PrintFenFaCardStore, type ProcessBlock} from './fenFaCardStore'

const {colors} = DefaultTheme

const Screen = editScreen(PrintFenFaCardStore, {
  title: '打印分发卡',
  about: ({params}) => params.about,
  // The route names the plan; what is made is a new print.
  record: () => ({}),
  setUp: ({store, params}) => store.setPlan(params),
  save: '打印',
  question: ({store}) => store.extraQuestion,
  saved: ({data}) => (data?.url ? '' : '打印成功!'),
  above: ({store}) => <Bundles store={store} />,
  below: ({store}) => <Processes store={store} />,
})
export const PrintFenFaCardScreen = needing(['producePlanId', 'productId'], Screen)

type Props = {store: PrintFenFaCardStore}

const Bundles = observer(({store}: Props) => (
  <Card style={{paddingHorizontal: r(12), paddingBottom: 12}}>
    <View style={styles.line}>
      <Txt size={15}>每扎数量</Txt>
      <StepperInput curNum={store.num} onValueChange={store.setNum} />
    </View>
    <DividerLineH />
    <QuantityGrid quantities={store.quantities} title="外发数量" clear="全部清空" />
  </Card>
))

const Processes = observer(({store}: Props) => (
  <>
    <SectionHeading title="工序">
      <TextButton title="添加工序" onPress={store.addProcess} />
    </SectionHeading>
    {store.processes.map((block, place) => (
      <Block key={place} store={store} block={block} place={place} />
    ))}
  </>
))

type BlockProps = Props & {block: ProcessBlock; place: number}

const Block = observer(({store, block: {processName, vuzavadName}, place}: BlockProps) => (
  <Card style={{paddingHorizontal: r(12), paddingBottom: 12, marginTop: place ? 8 : 0}}>
    <View style={styles.line}>
      <Txt bold>工序{place + 1}</Txt>
      <IconButton
        icon={Trash2}
        label={`删除工序${place + 1}`}
        size={18}
        color={colors.tertiaryInfoColor}
        onPress={() => store.removeProcess(place)}
      />
    </View>
    <View style={{gap: 8}}>
      <Choice label="工序" value={processName} onPress={() => store.chooseProcess(place)} />
      <Choice label="加工厂" value={vuzavadName} onPress={() => store.chooseFactory(place)} />
    </View>
  </Card>
))

type ChoiceProps = {label: string; value?: string; onPress: () => void}

const Choice = ({label, value, onPress}: ChoiceProps) => (
  <Press onPress={onPress} reach={{top: 4, bottom: 4}} style={styles.choice}>
    <Txt color={colors.secondaryInfoColor} style={{width: 58}}>
      {label}
    </Txt>
    <OneLine color={value ? undefined : colors.placeholderColor} style={{flex: 1}}>
      {value || `选择${label}`}
    </OneLine>
  </Press>
)

const styles = StyleSheet.create({
  line: {minHeight: 52, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between'},
  choice: {
    height: 36,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 10,
    borderRadius: 4,
    backgroundColor: colors.primaryGroupBackgroundColor,
  },
})
