import {makeAutoObservable} from 'mobx'
import {observer} from 'mobx-react-lite'
import {useState} from 'react'
import {View} from 'react-native'
import {Card} from '@/component/basics/card'
import {DividerLineH} from '@/component/basics/divider-line'
import {Page} from '@/component/basics/page'
import {r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {EmptyView} from '@/component/lists/empty-view'
import {ConfirmScans, ReadCodes, ScanFrame, ScanRow, useScan} from '@/component/screens/scan-camera'
import type {Examples} from './frame'

/** Bundles of 40 pieces. A code that says nothing of a bundle is refused, 断网 finds no network, and each 慢 waits a second. */
class Bundles {
  codes: string[] = []
  constructor() {
    makeAutoObservable(this)
  }
  async add(code: string) {
    await new Promise(resolve => setTimeout(resolve, 200 + 1000 * (code.split('慢').length - 1)))
    if (code === '断网') throw new Error('网络不可用，请检查网络后重试')
    if (!code.startsWith('K')) return {text: '无效的菲票', isGood: false}
    this.set([code, ...this.codes])
    return {text: '扫码成功', isGood: true}
  }
  set(codes: string[]) {
    this.codes = codes
  }
}

const Scanning = observer(() => {
  const [bundles] = useState(() => new Bundles())
  const {codes} = bundles
  const scan = useScan({
    read: code => bundles.add(code),
    isRepeat: code => codes.includes(code),
    failed: '扫码失败',
  })
  return (
    <Page>
      <ScanFrame
        scan={scan}
        title="扫码分包"
        foot={codes.length > 0 && <ConfirmScans scan={scan} onPress={() => bundles.set([])} />}
      >
        <Card>
          <View style={{height: 44, flexDirection: 'row', alignItems: 'center', paddingHorizontal: r(12)}}>
            <Txt size={15} bold style={{flex: 1}}>
              分包明细
            </Txt>
            <Txt figures>
              {codes.length}包{codes.length * 40}件
            </Txt>
          </View>
          <ReadCodes scan={scan} />
          {codes.map(code => (
            <View key={code}>
              <DividerLineH style={{marginLeft: r(12)}} />
              <ScanRow
                title={code}
                note="雾霾蓝，M"
                num={40}
                isRead={scan.answer?.code === code}
                onDelete={() => bundles.set(codes.filter(c => c !== code))}
              />
            </View>
          ))}
        </Card>
        {!codes.length && !scan.codes.length && <EmptyView />}
      </ScanFrame>
    </Page>
  )
})

export const scanning: Examples = {扫码: Scanning}
