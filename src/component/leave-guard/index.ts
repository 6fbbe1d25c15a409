import {useIsFocused, useNavigation, usePreventRemove} from '@react-navigation/native'
import {useEffect} from 'react'
import {Platform} from 'react-native'
import {alertConfirm} from '@/component/alert'
import {onBack} from '@/platform/back'

const question = {title: '温馨提示', confirmTitle: '返回'}

/** Asks before unsaved input is left, by whatever way: the header's buttons, a swipe, the back key, the browser's back. */
export function useLeaveGuard(hasChanged: boolean) {
  const navigation = useNavigation()
  const isFocused = useIsFocused()

  usePreventRemove(hasChanged, async ({data}) => {
    if (await alertConfirm('有数据没有保存，是否返回', undefined, undefined, question)) navigation.dispatch(data.action)
  })

  // The browser has gone back before the navigation is asked: it is brought back here, and asked in its usual way.
  useEffect(() => {
    if (Platform.OS !== 'web' || !hasChanged || !isFocused) return
    return onBack(by => {
      if (by === 'back') navigation.goBack()
      return by === 'back'
    })
  }, [hasChanged, isFocused, navigation])
}
