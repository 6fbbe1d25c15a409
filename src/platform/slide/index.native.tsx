import {useEffect, useRef} from 'react'
import {Animated, Easing} from 'react-native'
import {motion, type SlideProps} from './shared'

export function Slide({up, style, ...rest}: SlideProps) {
  const height = useRef(new Animated.Value(0)).current
  useEffect(() => {
    const timing = up ? {duration: motion.up} : {duration: motion.down, delay: motion.wait}
    const slide = Animated.timing(height, {
      toValue: -up,
      ...timing,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: true,
    })
    slide.start()
    return () => slide.stop()
  }, [up, height])
  return <Animated.View {...rest} style={[style, {transform: [{translateY: height}]}]} />
}
