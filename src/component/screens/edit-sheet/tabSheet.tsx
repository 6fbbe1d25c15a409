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
 * in front, also while that is saved. Answers what `editSheet` would of each that was saved, in their order: each has its
 * own follow-up. Undefined where none was.
 */
export function tabSheet<Params, Result>(tabs: readonly FormTab<Params, Result>[]) {
  type TabSheetProps = SheetFormProps<Params & About, Result> & {onSaved: (result: Result) => void}
  function TabSheet({params, close, onSaved}: TabSheetProps) {
    const [active, setActive] = useState(0)
    const [seen, setSeen] = useState([0])
    const layer = useContext(LayerContext)
    function show(place: number) {
      setActive(place)
      setSeen(seen => [...new Set([...seen, place])])
    }
    function finish(result?: Result) {
      const other = seen.find(place => place !== active)
      if (result === undefined || other === undefined || !layer || !hasUnsaved(layer)) return close(result)
      // The form that was saved begins anew when it is shown again.
      onSaved(result)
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
          onClose={close}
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
  return async (params: Params & About): Promise<Result[] | undefined> => {
    // Also where the sheet is left by the back key.
    const saved: Result[] = []
    const last = await openLayer<Result>(
      close => <TabSheet params={params} close={close} onSaved={result => saved.push(result)} />,
      {maskClosable: false},
    )
    if (last !== undefined) saved.push(last)
    return saved.length ? saved : undefined
  }
}

const styles = StyleSheet.create({
  sheet: {
    ...sheetFrame,
    height: Screen.height * 0.85,
    backgroundColor: DefaultTheme.colors.primaryGroupBackgroundColor,
  },
})
