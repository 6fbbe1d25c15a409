import {recordIn} from 'print-module/engine/json'
import {useEffect, useState} from 'react'
import {View} from 'react-native'
import {WebFrame} from '@/platform/web-frame'
import {printing} from '@/print/printing'
import {templatePage} from '@/print/templatePage'
import {tell} from './events'
import {ViewTitle} from './viewTitle'

/** For which printer a template is chosen. */
export type TemplateFor = {printerConfigId?: string; printerTypeId?: number; code?: string; scenes?: string}

type Props = {
  deviceinfo?: TemplateFor
  needNavi?: boolean
  onBack?: (templateId?: unknown) => void
  onChooseTemplate?: (templateId: unknown) => void
}

/** The page knows who asks by the host's session. */
export function templateQuery(host: Record<string, string | undefined>, printer: TemplateFor = {}) {
  const {sessionid, sn, jvcode, appName} = host
  const {printerConfigId, printerTypeId, code, scenes} = printer
  const type = printerTypeId ? {printerConnType: printerTypeId} : {printerNo: code}
  const fields = {sessionId: sessionid, sn, jvCode: jvcode, appName, printerConfigId, ...type, scenes}
  const known = Object.entries(fields).filter(([name, value]) => value || ['sn', 'jvCode', 'appName'].includes(name))
  return known.map(([name, value]) => `${name}=${value ?? ''}`).join('&')
}

export function PrintBleTemplateView({deviceinfo, needNavi, onBack, onChooseTemplate}: Props) {
  const [address, setAddress] = useState<string>()
  const [chosen, setChosen] = useState<unknown>()
  useEffect(() => {
    printing.svc.networkCommonParams().then(host => host && setAddress(templatePage(templateQuery(host, deviceinfo))))
  }, [deviceinfo])

  function hear(message: string) {
    const {eventType, data} = recordIn(message)
    if (eventType !== 'selectTemplate' || !data?.id) return
    setChosen(data.id)
    if (!onChooseTemplate) return
    onChooseTemplate(data.id)
    tell('ble_templateSelected', {templateid: data.id})
  }
  return (
    <View style={{flex: 1}}>
      {needNavi && <ViewTitle title="选择模板" back={() => onBack?.(chosen)} />}
      {!!address && <WebFrame uri={address} title="选择模板" onMessage={hear} />}
    </View>
  )
}
