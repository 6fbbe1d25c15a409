import {useState} from 'react'
import {View} from 'react-native'
import {Card} from '@/component/card'
import {ColorWheel} from '@/component/color-wheel'
import {NavigationHeader} from '@/component/navigation-header'
import {Page} from '@/component/page'
import {Txt} from '@/component/txt'
import type {Examples} from './frame'

function Wheel() {
  const [chosen, setChosen] = useState('#596046')
  return (
    <Page>
      <NavigationHeader titleItem="色轮" />
      <Card style={{padding: 24, gap: 16}}>
        <ColorWheel color={chosen} onChange={setChosen} />
        <View style={{height: 44, borderRadius: 8, backgroundColor: chosen}} />
        <Txt style={{textAlign: 'center'}}>已选 {chosen}</Txt>
      </Card>
    </Page>
  )
}

export const colors: Examples = {色轮: Wheel}
