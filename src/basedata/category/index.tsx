import {Page} from '@/component/basics/page'
import {ClassTreeView} from '@/component/choosers/class-tree-view'
import {NavigationHeader} from '@/component/screens/navigation-header'

/** The garment categories, to look them up. */
export const ClassManageScreen = () => (
  <Page>
    <NavigationHeader titleItem="类别管理" />
    <ClassTreeView isModal={false} />
  </Page>
)
