import {View} from 'react-native'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt, type TxtProps} from '@/component/basics/txt'
import type {ShownEntry} from './rowConfig'

const {colors} = DefaultTheme

const look = ({type}: ShownEntry) =>
  type === 'boldValue' ? {bold: true, color: colors.primaryInfoColor} : {color: colors.secondaryInfoColor}

/** All titles, then all values: "总额/已付/未付：300 / 100 / 200". */
export function JoinedValues({entries, size}: {entries: ShownEntry[]; size?: TxtProps['size']}) {
  const titled = entries.filter(({title}) => title)
  return (
    <>
      {titled.map(({title, titleStyle}, place) => (
        <Txt key={place} size={size} color={colors.secondaryInfoColor} style={[{flexShrink: 0}, titleStyle]}>
          {title}
          {place < titled.length - 1 ? '/' : '：'}
        </Txt>
      ))}
      <Txt size={size} style={{flexShrink: 1}}>
        {entries.map((entry, place) => (
          <Txt key={place} size={size} figures {...look(entry)} style={entry.valueStyle}>
            {entry.value}
            {place < entries.length - 1 && ' / '}
          </Txt>
        ))}
      </Txt>
    </>
  )
}

/** Each value behind its own title, on one line as long as they fit. */
export const SeparateValues = ({entries}: {entries: ShownEntry[]}) => (
  <View style={{flex: 1, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 14}}>
    {entries
      .filter(({hidden}) => !hidden)
      .map((entry, place) => (
        <Txt key={place} size={12} style={{flexShrink: 1}}>
          {!!entry.title && (
            <Txt size={12} color={colors.secondaryInfoColor} style={entry.titleStyle}>
              {entry.title}：
            </Txt>
          )}
          <Txt size={12} figures {...look(entry)} style={entry.valueStyle}>
            {entry.value}
          </Txt>
        </Txt>
      ))}
  </View>
)
