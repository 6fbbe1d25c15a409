import {observer} from 'mobx-react-lite'
import type {ReactNode} from 'react'
import {Keyboard} from 'react-native'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {chooseMany, chooseOne} from '@/component/choosers/common-choose-view'
import {pickDate} from '@/component/forms/date-picker'
import {FormEditCell} from '@/component/forms/form-edit-cell'
import {type FormItem, type FormStore, GoodsFormItemType, joined, type RowChange} from '@/component/forms/form-store'
import {ImageGridUploader} from '@/component/pictures/image-grid-uploader'
import {chooseFrom} from '@/component/screens/screen'
import {appNavigation} from '@/component/screens/screen/appNavigation'
import {DateUtils} from '@/core/date'
import type {ImageUrlItem} from '@/core/doc/docSvc'
import {DropDownRow} from './dropDownRow'
import {renderQuickChoose, renderSwitch} from './optionRows'
import {RowLine} from './rowLine'

type Edit = {store: FormStore<any>; item: FormItem<any>}

/** What a press on a row's value does; the other kinds are edited in the row itself. */
const actions: Partial<Record<GoodsFormItemType, (edit: Edit) => unknown>> = {
  async [GoodsFormItemType.choose]({store, item}) {
    if (item.handler) return item.handler(item)
    const {key, title = '', noun = title, dataKey = key, queryCondition, excludeIds, maskClosable} = item
    const initialValue = item.paramValue as number | string | undefined
    const {chooseOn, add, named = record => record, chooserTitle = `选择${noun}`} = item
    const take = (chosen: any) =>
      store.updateItemPropsForKey(key, {value: named(chosen).name, paramValue: named(chosen).id, chosen})
    if (chooseOn) return take(await chooseFrom(appNavigation, chooseOn.screen, chooseOn.params))
    const options = {type: dataKey, title: chooserTitle, queryCondition, excludeIds, maskClosable}
    if (item.isMultiple) {
      const several = await chooseMany({...options, add, initialValue, initialNames: item.value as string | undefined})
      if (several) store.updateItemPropsForKey(key, joined(several))
      return
    }
    const chosen = await chooseOne({...options, add, initialValue: item.chosenFirst ? initialValue : undefined})
    if (chosen) take(chosen)
  },
  async [GoodsFormItemType.date]({store, item}) {
    const date = await pickDate(item.title ?? '', item.value as string | undefined)
    if (!date) return
    const day = DateUtils.stringFromDate(date)
    store.updateItemPropsForKey(item.key, {value: day, paramValue: day})
  },
  [GoodsFormItemType.action]: ({item}) => item.onValueClick?.(),
}

const cellTypes: Partial<Record<GoodsFormItemType, 'input' | 'text'>> = {
  [GoodsFormItemType.input]: 'input',
  [GoodsFormItemType.text]: 'text',
}

export const FormRow = observer(({store, item, isLast}: Edit & {isLast: boolean}) => {
  const update = (fields: RowChange) => store.updateItemPropsForKey(item.key, fields)
  if (item.panel) {
    const drawn = item.panel()
    return drawn ? (
      <>
        {drawn}
        {!isLast && <RowLine />}
      </>
    ) : null
  }
  switch (item.type) {
    case GoodsFormItemType.quickChoose:
      return renderQuickChoose({
        item,
        showSeperateLine: !isLast,
        onChoose: option => (item.handler ? item.handler(item, option) : update({paramValue: option.id})),
      })
    case GoodsFormItemType.switch:
      return renderSwitch({
        item,
        showSeperateLine: !isLast,
        onChange(isOn) {
          Keyboard.dismiss()
          if (item.handler) item.handler(item)
          else update({paramValue: isOn})
        },
      })
    case GoodsFormItemType.dropDown:
      return (
        <>
          <DropDownRow item={item} onChoose={({id, title}) => update({value: title, paramValue: id})} />
          {!isLast && <RowLine />}
        </>
      )
    case GoodsFormItemType.image:
      return Array.isArray(item.value) ? <ImageRow item={item} onChange={value => update({value})} /> : null
    default:
      return (
        <>
          <ValueRow store={store} item={item} />
          {!isLast && <RowLine />}
        </>
      )
  }
})

const ValueRow = observer(({store, item}: Edit) => {
  const {key, type, showClear, paramValue} = item
  const act = type === undefined ? undefined : actions[type]
  return (
    <FormEditCell
      title={item.title}
      subTitle={item.subTitle}
      subTitleHidden={false}
      subTitleStlye={item.subTitleStyle}
      isRequired={item.isRequired}
      type={type === undefined ? undefined : cellTypes[type]}
      value={item.value as ReactNode}
      placeholder={item.placeholder}
      disabled={item.disabled}
      arrowHidden={item.arrowHidden || undefined}
      keyboardType={item.keyboardType}
      autoFocus={item.autoFocus}
      maxLength={item.maxLength}
      validatorType={item.validatorType}
      warpStyle={item.wrapStyle}
      valueTextStlye={item.valueTextStyle}
      onInput={text => store.updateItemPropsForKey(key, {value: text, paramValue: text})}
      onValueClick={
        act &&
        (() => {
          Keyboard.dismiss()
          return act({store, item})
        })
      }
      onClear={
        showClear && paramValue && !item.disabled
          ? () => store.updateItemPropsForKey(key, {value: '', paramValue: undefined, chosen: undefined})
          : undefined
      }
    />
  )
})

type ImageRowProps = {item: FormItem<any>; onChange: (pictures: any[]) => void}

const ImageRow = observer(({item, onChange}: ImageRowProps) => (
  <>
    {!!item.title && (
      <Txt size={15} color={DefaultTheme.colors.secondaryInfoColor} style={{paddingHorizontal: r(12), paddingTop: 12}}>
        {item.title}
      </Txt>
    )}
    <ImageGridUploader
      originDocArray={item.value as ImageUrlItem[]}
      maxNumberOFImage={item.maxNumberOFImage ?? 9}
      numberOFCol={item.numberOFCol || 9}
      onSourceChange={onChange}
    />
  </>
))
