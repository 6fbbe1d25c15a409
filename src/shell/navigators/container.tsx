import {type LinkingOptions, NavigationContainer, type NavigationContainerRef} from '@react-navigation/native'
import {type ReactNode, useRef} from 'react'
import {Platform} from 'react-native'
import {useGlobalData} from '@/core/inject'
import {NavigationSvc} from '@/core/navigationSvc'

type Props = {
  children: ReactNode
  /** The screens' addresses in a browser. */
  linking?: LinkingOptions<object>
}

/** Before sign-in no screen has an address; the browser's back still goes back by a screen. */
const withoutAddresses: LinkingOptions<object> = {
  prefixes: [],
  getPathFromState: () => location.pathname + location.search,
  getStateFromPath: () => undefined,
}

/** Holds the screens of one face of the app, notes every change of screen, and lends its navigator to plain code. */
export function ScreenContainer({children, linking = withoutAddresses}: Props) {
  const navigator = useRef<NavigationContainerRef<any>>(null)
  const shown = useRef<string>(undefined)
  function note(action: 'init' | 'enter') {
    const name = navigator.current?.getCurrentRoute()?.name
    if (!name || (action === 'enter' && name === shown.current)) return
    shown.current = name
    qxuilog(`--- ${action} screen: ${name} ---`)
  }
  return (
    <NavigationContainer
      ref={container => {
        navigator.current = container
        useGlobalData(NavigationSvc).setNavigator(container)
      }}
      linking={Platform.OS === 'web' ? linking : undefined}
      documentTitle={{formatter: () => '服装工厂'}}
      onReady={() => note('init')}
      onStateChange={() => note('enter')}
    >
      {children}
    </NavigationContainer>
  )
}
