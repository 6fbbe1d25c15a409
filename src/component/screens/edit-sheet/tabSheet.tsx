import {type ComponentType, useContext, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {Tabs} from '@/component/basics/tabs'
import {DefaultTheme, Screen} from '@/component/basics/theme'
import {LayerContext} from '@/component/dialogs/overlay/layerContext'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'
import {hasUnsaved} from '@/component/screens/leave-guard'
import type {About, SheetFormProps} from '.'

type FormTab<Params, Result> = {
  title: string
  /** As `editSheet` makes it. */
  sheet: {Form: ComponentType<SheetFormProps<Params, Result>>}
}

/**
 * Several forms in one sheet, under tabs. Each loads when it is first shown, and keeps what was entered while another is
 * in front, also while that is saved. Answers like `editSheet`, for whichever was saved last.
 */
export function tabSheet<Params, Result>(tabs: readonly FormTab<Params, Result>[]) {
  function TabSheet({params, close}: SheetFormProps<Params & About, Result>) {
    const [active, setActive] = useState(0)
    const [seen, setSeen] = useState([0])
    const [saved, setSaved] = useState<Result[]>([])
    const layer = useContext(LayerContext)
    function show(place: number) {
      setActive(place)
      setSeen(seen => [...new Set([...seen, place])])
    }
    const leave = () => close(saved.at(-1))
    function finish(result?: Result) {
      const other = seen.find(place => place !== active)
      if (result === undefined || other === undefined || !layer || !hasUnsaved(layer)) return close(result)
      // The form that was saved begins anew when it is shown again.
      setSaved([...saved, result])
      setSeen(seen.filter(place => place !== active))
      setActive(other)
    }
    return (
      <View role="dialog" aria-label={tabs.map(({title}) => title).join('/')} style={styles.sheet}>
        <SheetHeader
          about={params.about}
          titleView={
            <Tabs
              items={tabs.map(({title}) => ({key: title, item: {title}}))}
              activeItemIndex={active}
              onTabItemClick={show}
              tabContainerStyle={{borderBottomWidth: 0}}
              tabItemStyle={{paddingHorizontal: 16}}
              underlineStyle={{width: 30}}
            />
          }
          onClose={leave}
          style={{backgroundColor: DefaultTheme.colors.primaryBackgroundColor}}
        />
        {tabs.map(
          ({title, sheet: {Form}}, place) =>
            seen.includes(place) && (
              <View key={title} style={[{flex: 1}, place !== active && {display: 'none'}]}>
                <Form isPage params={params} close={finish} />
              </View>
            ),
        )}
      </View>
    )
  }
  return (params: Params & About) =>
    openLayer<Result>(close => <TabSheet params={params} close={close} />, {maskClosable: false})
}

const styles = StyleSheet.create({
  sheet: {
    ...sheetFrame,
    height: Screen.height * 0.85,
    backgroundColor: DefaultTheme.colors.primaryGroupBackgroundColor,
  },
})
