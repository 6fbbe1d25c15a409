import {observer} from 'mobx-react-lite'
import {StyleSheet, View} from 'react-native'
import {DividerLineH} from '@/component/basics/divider-line'
import {TextButton} from '@/component/basics/text-button'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {useInSight} from './scanFrame'
import type {ReadCode, ScanStore} from './scanStore'

const {colors} = DefaultTheme

type Props = {scan: ScanStore; read: ReadCode; isNewest: boolean}

/** Each by itself: the next ticket draws none of the others anew. */
const Row = observer(({scan, read, isNewest}: Props) => {
  const {key, code, title = code, refusal, isRepeated} = read
  return (
    <View>
      <DividerLineH style={{marginLeft: r(12)}} />
      <View ref={useInSight(isNewest)} style={[styles.row, isNewest && {backgroundColor: DefaultTheme.chosen.rowTint}]}>
        <View style={{flex: 1}}>
          <Txt size={15} bold figures>
            {title}
          </Txt>
          <Txt size={13} color={refusal ? colors.redColor : colors.secondaryInfoColor}>
            {refusal ?? (isRepeated ? '网络不好，正在重新查询' : '正在查询')}
          </Txt>
        </View>
        <TextButton title="删除" color={colors.secondaryInfoColor} onPress={() => scan.remove(key)} />
      </View>
    </View>
  )
})

/** Above the rows of what was scanned: what the server has still to answer, and what it has refused. */
export const ReadCodes = observer(({scan}: {scan: ScanStore}) =>
  scan.codes.map(read => <Row key={read.key} scan={scan} read={read} isNewest={scan.answer?.code === read.code} />),
)

const styles = StyleSheet.create({
  row: {minHeight: 60, flexDirection: 'row', alignItems: 'center', paddingLeft: r(12), paddingVertical: 6},
})
