/*
 * A single screen that keeps one chosen colour in state and passes it to the colour wheel, a
 * swatch and a caption, so all three follow each change.
 */
import {useState} from 'react'
import {View} from 'react-native'
import {Card} from '@/component/basics/card'
import {Page} from '@/component/basics/page'
import {Txt} from '@/component/basics/txt'
import {ColorWheel} from '@/component/forms/color-wheel'
import {NavigationHeader} from '@/component/screens/navigation-header'
import type {Examples} from './frame'

function Wheel() {
  // Holds a CSS colour string, since the swatch uses it directly as its background; whatever the
  // wheel reports must be in that form.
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
