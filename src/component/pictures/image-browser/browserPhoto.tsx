import {useState} from 'react'
import {ActivityIndicator, Image, StyleSheet, View} from 'react-native'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'

/** One whole picture; says so while it is coming, and when it doesn't come. */
export function BrowserPhoto({uri}: {uri: string}) {
  const [state, setState] = useState<'loading' | 'shown' | 'failed'>('loading')
  return (
    <View style={styles.page}>
      {state === 'loading' && <ActivityIndicator color={DefaultTheme.colors.navNormalInfoColor} />}
      {state === 'failed' && <Txt color={DefaultTheme.colors.arrowBackgroundColor}>图片加载失败</Txt>}
      <Image
        source={{uri}}
        resizeMode="contain"
        onLoad={() => setState('shown')}
        onError={() => setState('failed')}
        style={StyleSheet.absoluteFill}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  page: {width: '100%', height: '100%', alignItems: 'center', justifyContent: 'center'},
})
