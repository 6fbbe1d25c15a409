import {useRef, useState} from 'react'
import {Page} from '@/component/basics/page'
import {Tabs} from '@/component/basics/tabs'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {ProcessFlowListView} from '../process-flow'
import {ProcessManageView} from './processManageView'

const tabs = [
  {key: '0', item: {title: '工序管理'}},
  {key: '1', item: {title: '工序流程'}},
]

/** The factory's processes, and the flows made of them. */
export function ProcessManageScreen() {
  const [tabIndex, setTabIndex] = useState(0)
  const flows = useRef<{fetchData: () => void}>(null)
  function choose(index: number) {
    if (index === 1 && tabIndex === 1) flows.current?.fetchData()
    setTabIndex(index)
  }
  return (
    <Page>
      <NavigationHeader
        titleItem={
          <Tabs
            items={tabs}
            onTabItemClick={choose}
            tabContainerStyle={{borderBottomWidth: 0}}
            underlineStyle={{width: 30}}
          />
        }
      />
      {tabIndex === 0 ? (
        <ProcessManageView />
      ) : (
        <ProcessFlowListView
          onRef={list => {
            flows.current = list
          }}
        />
      )}
    </Page>
  )
}
