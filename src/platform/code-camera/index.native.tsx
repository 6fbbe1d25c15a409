import {type BarcodeType, Camera, CameraView} from 'expo-camera'
import {useEffect, useState} from 'react'
import {Linking, StyleSheet} from 'react-native'
import {type CodeCameraProps, troubles} from './codeCamera'

export {type CameraTrouble, type CodeRead, needsHttps} from './codeCamera'

const barcodeTypes: BarcodeType[] = [
  'qr',
  'code128',
  'code39',
  'code93',
  'codabar',
  'ean13',
  'ean8',
  'itf14',
  'upc_a',
  'upc_e',
  'datamatrix',
  'aztec',
  'pdf417',
]

export function CodeCamera({isActive, onRead, onMissing}: CodeCameraProps) {
  const [isAllowed, setAllowed] = useState(false)
  useEffect(() => {
    Camera.requestCameraPermissionsAsync().then(
      ({granted, canAskAgain}) => {
        if (granted) setAllowed(true)
        else onMissing({why: troubles.NotAllowedError, open: canAskAgain ? undefined : () => Linking.openSettings()})
      },
      () => onMissing({why: troubles.other}),
    )
  }, [])
  if (!isAllowed || !isActive) return null
  return (
    <CameraView
      style={StyleSheet.absoluteFill}
      barcodeScannerSettings={{barcodeTypes}}
      onBarcodeScanned={({data, type}) => onRead({text: data, type})}
      onMountError={() => onMissing({why: troubles.other})}
    />
  )
}
