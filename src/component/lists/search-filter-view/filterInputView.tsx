import {StyleSheet} from 'react-native'
import {Input} from '@/component/forms/input'
import type {SearchFilterRow} from '@/component/lists/search-filter-store'
import {FromTo, fieldStyles} from './filterBox'

type Props = {
  value?: string
  placeholder?: string
  keyboardType?: SearchFilterRow['keyboardType']
  onChangeText: (text: string) => void
  'aria-label'?: string
}

export const FilterInputView = ({value = '', placeholder = '请输入...', keyboardType = 'default', ...rest}: Props) => (
  <Input
    {...rest}
    value={value}
    placeholder={placeholder}
    keyboardType={keyboardType}
    clearButtonMode="while-editing"
    style={[fieldStyles.field, styles.input]}
  />
)

type RangeProps = {
  start?: string
  end?: string
  onRangeStartChanged: (text: string) => void
  onRangeEndChanged: (text: string) => void
  /** What is between the two. */
  label?: string
}

export const FilterRangeInputView = ({start, end, onRangeStartChanged, onRangeEndChanged, label = ''}: RangeProps) => (
  <FromTo
    from={
      <FilterInputView
        aria-label={`${label}最低`}
        value={start}
        placeholder="最低"
        keyboardType="numeric"
        onChangeText={onRangeStartChanged}
      />
    }
    to={
      <FilterInputView
        aria-label={`${label}最高`}
        value={end}
        placeholder="最高"
        keyboardType="numeric"
        onChangeText={onRangeEndChanged}
      />
    }
  />
)

const styles = StyleSheet.create({input: {flex: 1, flexBasis: 'auto', textAlign: 'center'}})
