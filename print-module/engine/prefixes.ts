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
