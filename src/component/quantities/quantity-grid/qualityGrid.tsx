import {observer} from 'mobx-react-lite'
import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {Tabs} from '@/component/basics/tabs'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {sum} from '@/core/sum'
import {type Qualities, qualityKinds} from './qualities'
import type {Cells, Quantities} from './quantities'
import {QuantityGrid} from './quantityGrid'

const {colors} = DefaultTheme

type Props = {
  qualities: Qualities
  title?: string
  clear?: string
  /** Between the tabs and the grid: the warehouse of the quality that is shown. */
  children?: ReactNode
}

const tabs = qualityKinds.map(({type, title}) => ({key: type, item: {title}}))

/** The grid of a store's `Qualities`: one tab for each, with its count. */
export const QualityGrid = observer(({qualities, title, clear, children}: Props) => (
  <View>
    <Tabs
      items={tabs}
      activeItemIndex={tabs.findIndex(({key}) => key === qualities.shown)}
      onTabItemClick={(_, {key}) => qualities.show(key)}
      renderItemBadgeView={(_, _key, index) => <Count of={qualities[tabs[index]?.key ?? 'qualified']} />}
    />
    {children}
    <QuantityGrid quantities={qualities[qualities.shown]} title={title} clear={clear} />
  </View>
))

const Count = observer(({of}: {of: Quantities}) => (
  <Txt size={12} figures color={colors.secondaryInfoColor} style={{marginLeft: 4}}>
    {of.total || ''}
  </Txt>
))

/** Says how many pieces of each quality there are. */
export const QualityTotals = observer(({qualities}: {qualities: Qualities}) => (
  <View style={styles.totals}>
    {qualityKinds.map(({type, title}) => (
      <Txt key={type} size={13} figures color={colors.secondaryInfoColor}>
        {title}{' '}
        <Txt size={15} bold figures color={qualities[type].total ? colors.redColor : colors.tertiaryInfoColor}>
          {qualities[type].total}
        </Txt>{' '}
        件
      </Txt>
    ))}
  </View>
))

type FilledProps = {
  /** What they are: 待入, 可外发. */
  title: string
  awaited?: Cells
  filled: readonly {cells: Cells; total: number; nameOf: (cellKey: string) => string}[]
}

/** Stands above the button, and turns red when more was filled in than there is of a colour in a size. */
export const Filled = observer(({title, awaited, filled}: FilledProps) => {
  if (!awaited) return null
  const filledIn = (key: string) => sum(filled.map(({cells}) => cells.get(key)))
  const tooMuch = filled
    .flatMap(({cells}) => [...cells.keys()])
    .find(key => filledIn(key) > Number(awaited.get(key) ?? 0))
  const all = sum([...awaited.values()])
  const total = sum(filled.map(one => one.total))
  return (
    <Txt size={13} figures color={tooMuch ? colors.redColor : colors.secondaryInfoColor}>
      {title} {all} · 已填 {total}
      {/* The sums can agree while one cell has what another lacks. */}
      {tooMuch && total <= all && `（${filled[0]?.nameOf(tooMuch)} 超出）`}
    </Txt>
  )
})

const styles = StyleSheet.create({
  totals: {flexDirection: 'row', flexWrap: 'wrap', columnGap: 12, rowGap: 4},
})
