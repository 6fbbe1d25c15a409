import {observer} from 'mobx-react-lite'
import {Pressable, StyleSheet, View} from 'react-native'
import {ChoiceChip} from '@/component/basics/choice-chip'
import {DefaultTheme} from '@/component/basics/theme'
import {Toggle} from '@/component/basics/toggle'
import {FormEditCell} from '@/component/forms/form-edit-cell'
import type {FormItem} from '@/component/forms/form-store'
import {RowLine} from './rowLine'

type Option = {id: any; title: string}

type QuickChooseProps = {item: FormItem<any>; onChoose: (option: Option) => void; showSeperateLine?: boolean}

/** A row whose few options all stand in it. */
const QuickChooseRow = observer(({item, onChoose, showSeperateLine = true}: QuickChooseProps) => (
  <>
    <FormEditCell
      title={item.title}
      isRequired={item.isRequired}
      arrowHidden
      value={
        <View role="radiogroup" aria-label={item.title} style={styles.chips}>
          {item.quickChooseData?.map(option => (
            <ChoiceChip
              key={option.id}
              title={option.title}
              isChosen={option.id === item.paramValue}
              disabled={item.disabled}
              reach={{top: 12, bottom: 12}}
              onPress={() => onChoose(option)}
              style={{height: 26}}
            />
          ))}
        </View>
      }
    />
    {showSeperateLine && <RowLine />}
  </>
))

type SwitchProps = {item: FormItem<any>; onChange: (isOn: boolean) => void; showSeperateLine?: boolean}

const SwitchRow = observer(({item, onChange, showSeperateLine}: SwitchProps) => (
  <>
    <FormEditCell
      title={item.title}
      isRequired={item.isRequired}
      arrowHidden
      value={
        <View style={styles.switch}>
          {/* Takes the touches beside the switch, which is small. */}
          <Pressable
            aria-hidden
            tabIndex={-1}
            disabled={item.disabled}
            onPress={() => onChange(!item.paramValue)}
            style={StyleSheet.absoluteFill}
          />
          <Toggle
            aria-label={item.title}
            value={!!item.paramValue}
            disabled={item.disabled}
            onValueChange={() => onChange(!item.paramValue)}
          />
        </View>
      }
    />
    {showSeperateLine && <RowLine />}
  </>
))

/** For screens that draw their rows themselves. */
export const renderQuickChoose = (props: QuickChooseProps) => <QuickChooseRow {...props} />
export const renderSwitch = (props: SwitchProps) => <SwitchRow {...props} />

const styles = StyleSheet.create({
  switch: {height: DefaultTheme.list.listHeightMd, paddingLeft: 24, justifyContent: 'center'},
  chips: {
    flexShrink: 1,
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'flex-end',
    gap: 8,
    paddingVertical: 8,
  },
})
