import BleManager from 'react-native-ble-manager'

/** The largest that goes through the air in one piece. */
const largestPacket = 247

export const smallestPacket = 23

/** How much the printer and this phone agree on. */
export const agreedPacket = (id: string) => BleManager.requestMTU(id, largestPacket).catch(() => smallestPacket)

/** The maker's number takes four bytes there, of which the air carries two. */
export const asSent = (makersData: number[]) => makersData.slice(2)
