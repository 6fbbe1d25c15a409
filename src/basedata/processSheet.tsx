import type {ReactNode} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'
import {Footer} from '@/component/basics/footer'
import {DefaultTheme, r, Screen} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {type Tile, TileGrid} from '@/component/choosers/tile-grid'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'
import {EmptyView} from '@/component/lists/empty-view'
import type {ProcessDetail} from './process'

/** How a process looks wherever it is picked. */
export const processTile = ({id, name, templateId}: ProcessDetail): Tile => ({
  key: id,
  name,
  badge: templateId ? '内置' : undefined,
})

type Props<P extends ProcessDetail> = {
  title: string
  /** Below the title. */
  hint?: string
  /** Nothing before they have come. */
  processes?: P[]
  /** Stands in their place when they did not come. */
  failure: ReactNode
  /** Whether a process is picked, and what a tap does. */
  tile: (process: P) => Partial<Tile>
  onClose: () => void
  /** The buttons at the foot. */
  children: ReactNode
}

/** A sheet from below in which some of the factory's processes are picked. */
export const ProcessSheet = <P extends ProcessDetail>({title, hint, processes, tile, ...props}: Props<P>) => (
  <View role="dialog" aria-label={title} style={styles.sheet}>
    <SheetHeader title={title} onClose={props.onClose} />
    {!!hint && (
      <Txt size={13} color={DefaultTheme.colors.secondaryInfoColor} style={styles.hint}>
        {hint}
      </Txt>
    )}
    <ScrollView style={{flex: 1}} contentContainerStyle={styles.tiles}>
      {!processes && props.failure}
      {processes?.length === 0 && <EmptyView />}
      <TileGrid tiles={(processes ?? []).map(process => ({...processTile(process), ...tile(process)}))} />
    </ScrollView>
    <Footer>{props.children}</Footer>
  </View>
)

const styles = StyleSheet.create({
  sheet: {...sheetFrame, height: Screen.height * 0.8},
  hint: {paddingHorizontal: r(12), paddingTop: 12},
  tiles: {paddingHorizontal: r(12), paddingTop: 14, paddingBottom: 4},
})
