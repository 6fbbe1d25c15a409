import {Component, type ReactNode} from 'react'
import {Page} from '@/component/basics/page'
import {EmptyView} from '@/component/lists/empty-view'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {noteError} from '@/core/crash'

type Props = {children: ReactNode}

/** A screen that can't be drawn says so, and leaves the others, with all that was entered there, as they are. */
export class ScreenGuard extends Component<Props, {hasFailed: boolean}> {
  state = {hasFailed: false}

  static getDerivedStateFromError = () => ({hasFailed: true})

  componentDidCatch(error: Error) {
    noteError(error, true)
  }

  render() {
    if (!this.state.hasFailed) return this.props.children
    return (
      <Page>
        <NavigationHeader />
        <EmptyView emptyViewType="ERROR" containReload onReloadHandler={() => this.setState({hasFailed: false})} />
      </Page>
    )
  }
}
