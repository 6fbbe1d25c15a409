import TcpSocket from 'react-native-tcp-socket'
import type {LanSockets} from './types'

export type {LanServer, LanSocket, LanSockets} from './types'

export const lanSockets = TcpSocket as unknown as LanSockets | undefined
