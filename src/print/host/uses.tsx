import Check from 'lucide-react-native/icons/check'
import {observer} from 'mobx-react-lite'
import {View} from 'react-native'
import {Footer} from '@/component/basics/footer'
import {Press} from '@/component/basics/press'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {tickBySpace} from '@/component/lists/list-keys'
import {printing} from '@/print/printing'
import type {AddDeviceStore} from './addDeviceStore'
import {Choice, OnOff} from './choice'
import {ScenePicture} from './pictures'

const labelKinds = [
  {type: '0', name: '水洗唛'},
  {type: '1', name: '贴纸'},
]

/** Cloud printers print labels with a chip too. */
export const ChipLabels = observer(({store}: {store: AddDeviceStore}) => {
  const {connectTypeId, scene, rfid, rfidTpl} = store.device
  if (connectTypeId !== '3' || scene !== '2') return null
  return (
    <>
      <OnOff title="RFID" isOn={rfid === 1} onChange={isOn => store.set({rfid: isOn ? 1 : 0})} />
      {rfid === 1 && (
        <Choice title="打印标签类型" value={rfidTpl} options={labelKinds} onChoose={rfidTpl => store.set({rfidTpl})} />
      )}
    </>
  )
})

/** What a printer that is being added will print. */
export const Uses = observer(({store, onSave}: {store: AddDeviceStore; onSave: () => void}) => {
  const {device, bleInfo} = store
  const uses = device.connectTypeId === '1' ? printing.svc.printUseTypes(device.printerTypeId) : store.uses
  return (
    <>
      <View style={{flex: 1, padding: 16, gap: 16}}>
        <Txt size={15} bold>
          请先选择您需要打印的内容
        </Txt>
        {bleInfo && <Txt>{`蓝牙名称: ${bleInfo.name}\n蓝牙密码: ${bleInfo.password}`}</Txt>}
        <View role="radiogroup" style={{flexDirection: 'row', flexWrap: 'wrap', gap: 12}}>
          {uses.map(({type, name}) => (
            <Use
              key={type}
              scene={type}
              title={`打印${name}`}
              isChosen={type === device.scene}
              onPress={() => store.set({scene: type})}
            />
          ))}
        </View>
        <ChipLabels store={store} />
      </View>
      <Footer>
        <PrimaryButton title="保存" onPress={onSave} containerStyle={{flex: 1}} />
      </Footer>
    </>
  )
})

type UseProps = {scene: string; title: string; isChosen: boolean; onPress: () => void}

const {colors, chosen, radius} = DefaultTheme

const Use = ({scene, title, isChosen, onPress}: UseProps) => (
  <Press
    role="radio"
    aria-checked={isChosen}
    onKeyDown={tickBySpace}
    onPress={onPress}
    style={{
      width: 76,
      paddingVertical: 10,
      gap: 6,
      alignItems: 'center',
      borderRadius: radius.radiusSm,
      borderWidth: 1.5,
      borderColor: isChosen ? chosen.fill : 'transparent',
      backgroundColor: colors.primaryGroupBackgroundColor,
    }}
  >
    <ScenePicture scene={scene} />
    <Txt size={13} bold={isChosen}>
      {title}
    </Txt>
    {isChosen && (
      <Check size={16} strokeWidth={3} color={chosen.fill} style={{position: 'absolute', top: 4, right: 4}} />
    )}
  </Press>
)
