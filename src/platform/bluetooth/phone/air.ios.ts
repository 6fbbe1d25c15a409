import BleManager from 'react-native-ble-manager'

export const smallestPacket = 23
const packetHead = 3

/** An iPhone agrees on it by itself, and tells how much room that leaves. */
export const agreedPacket = (id: string) =>
  BleManager.getMaximumWriteValueLengthForWithoutResponse(id).then(
    room => room + packetHead,
    () => smallestPacket,
  )

export const asSent = (makersData: number[]) => makersData
