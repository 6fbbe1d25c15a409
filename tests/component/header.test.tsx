// @vitest-environment happy-dom
import {NavigationContainer} from '@react-navigation/native'
import {createNativeStackNavigator} from '@react-navigation/native-stack'
import {cleanup, fireEvent, render, screen, waitFor} from '@testing-library/react'
import {afterEach, expect, test, vi} from 'vitest'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {useGlobalData} from '@/core/inject'
import {NavigationSvc} from '@/core/navigationSvc'

afterEach(cleanup)

const {Navigator, Screen} = createNativeStackNavigator()

test('from the second screen on one can go back, from the third on also home', async () => {
  const leave = vi.fn()
  const svc = useGlobalData(NavigationSvc)
  // The service gets hold of the navigator through this ref; the pushes below and the route that
  // is asked for depend on it.
  render(
    <NavigationContainer ref={navigator => svc.setNavigator(navigator)}>
      <Navigator screenOptions={{headerShown: false}}>
        <Screen name="款式">{() => <NavigationHeader titleItem="款式" />}</Screen>
        <Screen name="详情">{() => <NavigationHeader titleItem="详情" />}</Screen>
        <Screen name="编辑">{() => <NavigationHeader titleItem="编辑" onLeftItemClick={leave} />}</Screen>
      </Navigator>
    </NavigationContainer>,
  )
  // Labels of the buttons on screen, in document order. The query gives an empty list when there
  // are none, which is what the first screen has to show.
  const buttons = () => screen.queryAllByRole('button').map(button => button.getAttribute('aria-label'))
  const comesUp = (name: string) => waitFor(() => expect(svc.navigator?.getCurrentRoute()?.name).toBe(name))
  await comesUp('款式')
  expect(buttons()).toEqual([])
  svc.push('详情')
  await screen.findByRole('heading', {name: '详情'})
  expect(buttons()).toEqual(['返回'])
  svc.push('编辑')
  await screen.findByRole('heading', {name: '编辑'})
  // getByRole fails on more than one match, so this also shows that the second screen has no way
  // home of its own.
  const home = screen.getByRole('button', {name: '首页'})

  // Screens further down may still be in the document with their own button, so the last one is
  // taken. A given onLeftItemClick replaces going back: the route stays 编辑.
  fireEvent.click(screen.getAllByRole('button', {name: '返回'}).at(-1) as HTMLElement)
  expect(leave).toHaveBeenCalledOnce()
  expect(svc.navigator?.getCurrentRoute()?.name).toBe('编辑')
  fireEvent.click(home)
  await comesUp('款式')
})
