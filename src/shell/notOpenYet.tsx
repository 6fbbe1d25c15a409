import {useRoute} from '@react-navigation/native'
import {EmptyView} from '@/component/empty-view'
import {NavigationHeader} from '@/component/navigation-header'
import {Page} from '@/component/page'

/** Stands in for a screen that is still to come. */
export function NotOpenYet() {
  const {params} = useRoute() as {params?: {title?: string}}
  return (
    <Page>
      <NavigationHeader titleItem={params?.title ?? ''} />
      <EmptyView desc="此功能尚未开放" />
    </Page>
  )
}
