import {observer} from 'mobx-react-lite'
import {Pressable, StyleSheet, Switch, View} from 'react-native'
import {Press} from '@/component/basics/press'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {FormEditCell} from '@/component/forms/form-edit-cell'
import type {FormItem} from '@/component/forms/form-store'
import {tickBySpace} from '@/component/lists/list-keys'
import {RowLine} from './rowLine'

const {colors} = DefaultTheme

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
          {item.quickChooseData?.map(option => {
            const isChosen = option.id === item.paramValue
            return (
              <Press
                key={option.id}
                role="radio"
                aria-checked={isChosen}
                disabled={item.disabled}
                onKeyDown={tickBySpace}
                reach={{top: 12, bottom: 12}}
                onPress={() => onChoose(option)}
                style={[styles.chip, isChosen && styles.chosen]}
              >
                <Txt size={13} color={isChosen ? colors.redColor : colors.secondaryInfoColor}>
                  {option.title}
                </Txt>
              </Press>
            )
          })}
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
          <Switch
            aria-label={item.title}
            value={!!item.paramValue}
            disabled={item.disabled}
            onValueChange={() => onChange(!item.paramValue)}
            trackColor={{true: colors.primaryThemeColor, false: colors.grayColor}}
            thumbColor={colors.primaryBackgroundColor}
            // react-native-web has a colour of its own for the thumb of a switch that is on.
            {...{activeThumbColor: colors.primaryBackgroundColor}}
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
  chip: {
    height: 26,
    minWidth: 44,
    paddingHorizontal: 10,
    borderRadius: 13,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.primaryGroupBackgroundColor,
  },
  chosen: {backgroundColor: colors.selectedRedBackgroundColor},
})
