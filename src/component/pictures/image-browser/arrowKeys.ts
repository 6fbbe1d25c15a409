import {useEffect} from 'react'
import {Platform} from 'react-native'

/** In a browser the arrow keys turn the pages. */
export function useArrowKeys(goBack: () => void, goOn: () => void) {
  useEffect(() => {
    if (Platform.OS !== 'web') return
    const press = ({key}: KeyboardEvent) => {
      if (key === 'ArrowLeft') goBack()
      if (key === 'ArrowRight') goOn()
    }
    window.addEventListener('keydown', press)
    return () => window.removeEventListener('keydown', press)
  }, [goBack, goOn])
}
