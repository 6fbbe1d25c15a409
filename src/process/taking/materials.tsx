import {observer} from 'mobx-react-lite'
import {useMemo} from 'react'
import {StyleSheet, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {Tag} from '@/component/basics/tag'
import {DefaultTheme, r, wFactor} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {alert} from '@/component/dialogs/alert'
import {messageOf} from '@/component/dialogs/busy'
import {EmptyView} from '@/component/lists/empty-view'
import {GroupByView, type GroupColumn, type GroupTable} from '@/component/lists/group-by-view'
import {grouped} from '@/core/grouped'
import {HeldStock, type LineRow, MaterialHeading, nameOfSku} from '@/material'
import {issueColumns, returnColumns, type TakenRow} from './columns'
import type {NeedLine} from './need'
import type {TakeMaterialStore} from './takeMaterialStore'

const {colors} = DefaultTheme

type Props = {store: TakeMaterialStore; rows: LineRow[]}

/** What the plan needs, by material, to be taken or brought back. */
export const Materials = observer(({store}: {store: TakeMaterialStore}) => {
  const {groups} = store.materialLines
  return (
    <>
      {!store.isBack && (
        <Txt size={15} bold role="heading" style={styles.title}>
          {store.materialName}信息
        </Txt>
      )}
      {!groups.length && <EmptyView desc={`这个计划没有${store.isBack ? '领过' : ''}${store.materialName}`} />}
      {groups.map(rows => (
        <Material key={String(rows[0]?.matId)} store={store} rows={rows} />
      ))}
    </>
  )
})

const Material = observer(({store, rows}: Props) => {
  const [first] = rows
  if (!first) return null
  const skus = [...grouped(rows, ({skuId}) => String(skuId)).values()]
  const held = heldIn(store, skus)
  const isByColor = store.isEnableBatchNo && !store.isBack
  const tables = isByColor ? [...grouped(rows, ({spec1}) => spec1).values()] : [rows]
  return (
    <Card style={{paddingBottom: 4}}>
      <MaterialHeading code={first.code} name={first.name} imageUrls={first.imageUrls}>
        {held !== undefined && skus.length < 2 && <Held text={held} />}
      </MaterialHeading>
      {held !== undefined && skus.length > 1 && (
        <View style={{paddingHorizontal: r(12), paddingBottom: 6}}>
          <Held text={held} />
        </View>
      )}
      {!store.isBack && <HeldStock rows={rows} />}
      {tables.map(lines => (
        <View key={String(lines[0]?.skuId)}>
          {isByColor && <Taken line={lines[0] as unknown as NeedLine} />}
          <Lines store={store} rows={lines} />
        </View>
      ))}
    </Card>
  )
})

/** What the chosen factory has of each colour, or what of it can come back, whatever it has of other plans. */
function heldIn(store: TakeMaterialStore, skus: LineRow[][]): string | undefined {
  const nums = skus.map(store.heldOf)
  if (nums.includes(undefined)) return
  const each = skus.map((rows, i) => (skus.length > 1 ? `${nameOfSku(rows[0] ?? {})} ${nums[i]}` : nums[i]))
  return `${store.isBack ? '该厂已领' : '加工厂现有'} ${each.join('，')} ${skus[0]?.[0]?.stockUnitName ?? ''}`
}

const Held = ({text}: {text: string}) => (
  <Txt size={12} figures color={colors.secondaryInfoColor}>
    {text}
  </Txt>
)

/** Over the batches of a colour. */
const Taken = ({line: {takenNum, restNum}}: {line: NeedLine}) => (
  <Txt size={13} figures color={colors.secondaryInfoColor} style={styles.taken}>
    已领{takenNum}
    {'\u00a0/\u00a0'}待领
    <Txt size={13} figures color={colors.redColor}>
      {restNum}
    </Txt>
  </Txt>
)

const Lines = observer(({store, rows}: Props) => {
  const {materialLines: lines, isBack, isEnableBatchNo} = store
  const [first] = rows
  const uiConfig = useMemo(
    () => (isBack || !first ? returnColumns(store) : issueColumns(store, first)),
    [store, first?.units],
  )
  const config = useMemo((): GroupTable<TakenRow> => ({uiConfig, rows}), [uiConfig, rows])
  const withRow = (work: (row: LineRow) => void) => (place: number) => {
    const row = rows[place]
    if (row) work(row)
  }
  function remove(row: LineRow) {
    try {
      lines.removeBatch(row)
    } catch (error) {
      alert(messageOf(error))
    }
  }
  const hasTypedBatches = isBack && isEnableBatchNo
  return (
    <GroupByView
      config={config}
      rowHeight={44}
      groupRowMinHeight={44}
      manageKeyBoard={false}
      containerStyle={{marginVertical: 4}}
      renderHeader={titleWithUnit}
      renderCustome={(_column, row) => <Batch line={row} />}
      onChangeText={(text, place, key) => withRow(row => lines.set(row, key as 'num' | 'batchNo', text))(place)}
      onAddBatch={hasTypedBatches ? withRow(lines.addBatch) : undefined}
      onDelete={hasTypedBatches ? withRow(remove) : undefined}
    />
  )
})

const Batch = ({line: {batchNo, lastTakenBatchNos}}: {line: NeedLine}) => (
  <View style={styles.batch}>
    <Txt size={13} figures color={colors.secondaryInfoColor} style={{flexShrink: 1}}>
      {batchNo}
    </Txt>
    {lastTakenBatchNos.includes(batchNo) && <Tag text="上次" tone="running" />}
  </View>
)

/** The unit stands below: side by side they would take the quantity out of sight. */
const titleWithUnit = ({title, width}: GroupColumn) =>
  title.includes('/') && (
    <Txt size={12} color={colors.secondaryInfoColor} style={{width: width * wFactor, textAlign: 'center'}}>
      {title.replace('/', '\n/')}
    </Txt>
  )

const styles = StyleSheet.create({
  title: {paddingHorizontal: r(20), paddingTop: 12},
  taken: {paddingHorizontal: r(12), textAlign: 'right'},
  batch: {flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 4},
})
