/*
 * Draws the sections that `NearbyPrinters` holds and turns taps into calls on it: connecting,
 * letting go, choosing a type, sharing, searching anew. `PrinterRows` opens the store when it
 * mounts and closes it when it goes. The components keep no state of their own; they observe the
 * store and redraw when it changes. A tap on a found printer runs `match`, which connects it, asks
 * for a type if none is known and then tells the host through `onMatch`.
 */
import {observer} from 'mobx-react-lite'
import type {DeviceSection, FoundPrinter, PrinterTypeInfo} from 'print-module/service'
import {useEffect} from 'react'
import {ActivityIndicator, type StyleProp, type TextStyle, View, type ViewStyle} from 'react-native'
import {Card} from '@/component/basics/card'
import {DividerLineH} from '@/component/basics/divider-line'
import {Tag} from '@/component/basics/tag'
import {TextButton} from '@/component/basics/text-button'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {ActionSheet} from '@/component/dialogs/action-sheet'
import {alertConfirm} from '@/component/dialogs/alert'
import {busy, ifSure} from '@/component/dialogs/busy'
import {FormEditCell} from '@/component/forms/form-edit-cell'
import {renderSwitch} from '@/component/forms/form-edit-view'
import {getFormItem} from '@/component/forms/form-store'
import {pageAgainst} from '@/platform/bluetooth-settings'
import type {PrinterConfig} from '@/print/printStore'
import {upgradeFirmware} from './firmware'
import type {NearbyPrinters} from './nearbyPrinters'

/** A host's own looks. */
export type PrinterLooks = {
  sectionStyle?: StyleProp<ViewStyle>
  sectionTitleStyle?: StyleProp<TextStyle>
  itemStyle?: StyleProp<ViewStyle>
  itemTitleStyle?: StyleProp<TextStyle>
  /** Of the types to choose from. */
  tintColor?: string
}

type Props = {
  printers: NearbyPrinters
  /** See `NearbyPrinters.open`. */
  saved?: PrinterConfig | null
  /** Only to add one: that it is matched already, for something else, doesn't count. */
  isAdd?: boolean
  /** Whether the printer is shared isn't asked here. */
  hidesSharing?: boolean
  looks?: PrinterLooks
  /**
   * Called once the printer is connected and the question about its type, if there was one, is
   * over, even when no type was chosen.
   */
  onMatch?: () => void
}

/** What is near the phone, part by part. A tap on a printer connects it and tells its type. */
export const PrinterRows = observer(({printers, saved, isAdd, hidesSharing, looks, onMatch}: Props) => {
  // `saved` is compared by identity: a host that builds a new object on each render would close
  // and reopen the printers each time. `close` is handed over bare as the cleanup, so it has to be
  // bound to its store.
  useEffect(() => {
    printers.open(saved)
    return printers.close
  }, [printers, saved])
  // With `isAdd` the sharing section is left out anyway, so `hidesSharing` matters only without
  // it.
  const isShown = ({type}: DeviceSection) =>
    isAdd ? type.startsWith('PrinterSearch') || type === 'PrinterPair' : !(hidesSharing && type === 'ConnectModel')
  // The sections stay empty until `open` has reached the print service, so the card below covers
  // both the wait and a failed start. Its retry passes the same `saved` again.
  return printers.sections.length ? (
    printers.sections
      .filter(isShown)
      .map(section => (
        <Section
          key={section.type}
          section={section}
          isAdd={isAdd}
          printers={printers}
          looks={looks}
          onMatch={onMatch}
        />
      ))
  ) : (
    <Card style={{padding: 16, alignItems: 'center'}}>
      <Txt color={colors.secondaryInfoColor}>{printers.failure ?? '正在打开蓝牙'}</Txt>
      {!!printers.failure && <TextButton title="重试" onPress={() => printers.open(saved)} />}
      <SystemSettings printers={printers} />
    </Card>
  )
})

const {colors} = DefaultTheme

type SectionProps = Omit<Props, 'saved' | 'hidesSharing'> & {section: DeviceSection}

const Section = observer(({section, isAdd, printers, looks = {}, onMatch}: SectionProps) => {
  const {title, data} = section
  // When adding, the matched printer is treated like one just found. Without a type its section
  // gets no button, and its row falls through to the last case in `Row`, which offers to connect
  // it rather than to give it up.
  const type = isAdd && section.type === 'PrinterPair' ? undefined : section.type
  // The spinner, the advice for an empty list and the way to the system settings belong to the
  // search results alone; other sections may be empty without a word.
  const isFound = type === 'PrinterSearchResult'
  return (
    <Card>
      <View
        style={[
          {minHeight: 44, paddingLeft: r(12), flexDirection: 'row', alignItems: 'center', gap: 8},
          looks.sectionStyle,
        ]}
      >
        <Txt size={14} bold role="heading" style={looks.sectionTitleStyle}>
          {title}
        </Txt>
        {isFound && printers.isSearching && <ActivityIndicator size="small" color={colors.primaryThemeColor} />}
        <View style={{flex: 1}} />
        <SectionAction type={type} printers={printers} looks={looks} />
      </View>
      {data.map((row, place) => (
        <View key={('id' in row && row.id) || place}>
          <DividerLineH style={{marginLeft: r(12)}} />
          <Row type={type} row={row} printers={printers} looks={looks} onMatch={onMatch} />
        </View>
      ))}
      {isFound && !data.length && (
        <Txt size={13} color={colors.secondaryInfoColor} style={{paddingHorizontal: r(12), paddingBottom: 16}}>
          {printers.failure ?? '请打开打印机的电源，把它放在手机旁边，并确认没有别的手机连着它'}
        </Txt>
      )}
      {isFound && !data.length && <SystemSettings printers={printers} />}
    </Card>
  )
})

/**
 * A failure has to be there first. Even then `pageAgainst` may know no page for its code, and no
 * button appears.
 */
const SystemSettings = observer(({printers}: {printers: NearbyPrinters}) => {
  const page = printers.failure ? pageAgainst(printers.failureCode) : undefined
  return page ? <TextButton title={page.title} onPress={page.open} /> : null
})

type ActionProps = {type?: DeviceSection['type']; printers: NearbyPrinters; looks: PrinterLooks}

const SectionAction = observer(({type, printers, looks}: ActionProps) => {
  if (type === 'PrinterType') return <TextButton title="手动选择" onPress={() => chooseType(printers, looks)} />
  if (type === 'PrinterPair') return <TextButton title="固件升级" onPress={upgradeFirmware} />
  // `search` would do nothing while a round is still running, so the button takes `searchAnew`,
  // which starts another and makes the older one's outcome count no more.
  if (type === 'PrinterSearchResult') return <TextButton title="刷 新" onPress={printers.searchAnew} />
  return null
})

type RowProps = ActionProps & {row: {name?: string}; onMatch?: () => void}

const Row = observer(({type, row, printers, looks, onMatch}: RowProps) => {
  const own = {warpStyle: looks.itemStyle, titleStlye: looks.itemTitleStyle}
  if (type === 'ConnectModel')
    return renderSwitch({
      item: getFormItem({key: type, title: row.name, paramValue: printers.isShared}),
      onChange: isOn => void share(printers, isOn),
      showSeperateLine: false,
    })
  if (type === 'PrinterType')
    return (
      <FormEditCell {...own} title={row.name || '请选择打印机类型'} onItemClick={() => chooseType(printers, looks)} />
    )
  if (type === 'PrinterPair')
    return (
      <FormEditCell
        {...own}
        title={row.name}
        arrowHidden
        value={<Tag text="已匹配" tone="done" />}
        onItemClick={() => ifSure(`确定不再使用打印机${row.name}吗？`, printers.unmatch)}
      />
    )
  // Whatever is left is taken to be a printer that can be connected. A new kind of section needs
  // its own case above, or its rows would be passed to `match` as printers.
  return (
    <FormEditCell
      {...own}
      title={row.name}
      value="连接"
      onItemClick={() => match(printers, row as FoundPrinter, looks, onMatch)}
    />
  )
})

/**
 * The store moves the switch at once and, when the service is done, takes over the value that the
 * service reports.
 */
const share = (printers: NearbyPrinters, isOn: boolean) => busy(() => printers.share(isOn), {text: '正在切换'})

async function match(printers: NearbyPrinters, printer: FoundPrinter, looks: PrinterLooks, onMatch?: () => void) {
  // `matched` is the result of `busy`, not the printer: it is missing when the connection failed.
  const matched = await busy(() => printers.match(printer), {text: '正在连接', success: '匹配成功'})
  // Its name tells no type.
  if (matched && !printers.type?.id) await chooseType(printers, looks)
  // After a failed connection the search goes on, so that the printer can turn up again; the call
  // does nothing if a round is still running.
  if (matched) onMatch?.()
  else printers.search()
}

async function chooseType(printers: NearbyPrinters, {tintColor}: PrinterLooks) {
  const types = await busy(printers.types)
  if (!types) return
  // The sheet answers with a position, so the names must stay in the order of `types.value`.
  const options = types.value.map(({name}) => name)
  const place = await ActionSheet.showActionSheetWithOptions({title: '请选择打印机类型', options, tintColor})
  // Position 0 is a real choice, hence the comparison with `undefined` instead of a test for
  // truth.
  const type = place === undefined ? undefined : types.value[place]
  if (type && (await isMeant(printers, type))) await busy(() => printers.chooseType(type), {quiet: true})
}

/** Sent what another type understands, a printer prints pages of signs. */
async function isMeant({matched, typeOf}: NearbyPrinters, type: PrinterTypeInfo) {
  // The user is asked only when the name points to a different type: 190 expected and 260 chosen
  // asks, 190 and 190 doesn't. A name that tells nothing, or no matched printer, lets the choice
  // through.
  const expected = await typeOf(matched?.name)
  if (!matched || !expected || expected === type.id) return true
  return alertConfirm(`打印机${matched.name}看起来不是${type.name}，选错类型会打印乱码。确定选择吗？`)
}
