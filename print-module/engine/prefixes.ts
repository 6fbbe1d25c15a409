import {DeviceType, TemplateDeviceType} from './models'

/** How the Bluetooth names of supported printers begin. */
export const PrinterNamePrefix = {
  ZK_110_HD: 'HD',
  ZK_110_HD_CS4: 'CS4',
  ZK_80_XT: 'XT',
  ZK_80_K3: 'K3',
  ZK_CS3: 'CS3',
  SPRT_80_POS: 'POS',
  SPRT_80_SP: 'SP',
  SPRT_58_POS587: 'POS587',
  SPRT_58_SP: 'SP',
  SPRT_L53I: 'SP-L53i',
  SPRT_TL54: 'SP-TL54',
  ZK_CC3: 'CC3',
  ZK_CC4: 'CC4',
  SPRT_L36: 'SP-L36',
  HY_N31BT: 'N31BT',
  YBX_K329: 'A80',
  SPRT_TL58: 'JV-TL58',
  ZK_CD41: 'CD41',
  JV: 'JV',
  SPP: 'SPP',
  JV_98: 'JV98',
} as const

const {ZK_110_HD, ZK_110_HD_CS4, ZK_80_XT, ZK_80_K3} = PrinterNamePrefix

export const isPrinterName = (name: string) => Object.values(PrinterNamePrefix).some(prefix => name.startsWith(prefix))

/** These printers want the printer password after connecting. */
export const wantsPassword = (name: string) =>
  [ZK_110_HD, ZK_110_HD_CS4, ZK_80_XT, ZK_80_K3].some(prefix => name.startsWith(prefix))

/** Names that begin alike may belong to different models: "SP" alone tells none. */
const types = {
  ZK_110_HD: DeviceType.PRINTER_ZK_110,
  ZK_110_HD_CS4: DeviceType.PRINTER_ZK_110,
  ZK_80_XT: DeviceType.PRINTER_ZK_80,
  ZK_80_K3: DeviceType.PRINTER_ZK_80,
  ZK_CS3: DeviceType.PRINTER_CS_3,
  SPRT_80_POS: DeviceType.SPRT_890,
  SPRT_58_POS587: DeviceType.SPRT_587,
  SPRT_L53I: DeviceType.SPRT_L53I,
  SPRT_TL54: DeviceType.SPRT_TL54,
  ZK_CC3: DeviceType.ZK_CC3,
  ZK_CC4: DeviceType.ZK_CC4,
  SPRT_L36: DeviceType.SPRT_TL_36,
  YBX_K329: DeviceType.A80,
  SPRT_TL58: TemplateDeviceType.SPRT_TL58,
  JV: TemplateDeviceType.JV_Z4,
  SPP: DeviceType.SPP_418,
  JV_98: DeviceType.JV_98,
} satisfies Partial<Record<keyof typeof PrinterNamePrefix, number>>

/** The type of a printer by its Bluetooth name, whose longest known beginning counts. */
export function typeOfName(name = ''): number | undefined {
  const [longest] = Object.entries(PrinterNamePrefix)
    .filter(([, prefix]) => name.startsWith(prefix))
    .sort(([, a], [, b]) => b.length - a.length)
  return longest && (types as Record<string, number>)[longest[0]]
}
