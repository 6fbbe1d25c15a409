/** A whole bill in one write. */
export const whole = Number.MAX_SAFE_INTEGER

type Id = number | string

/** What sets one printer model apart from the others. An empty column means the general way. */
type PrinterModel = {
  id: Id
  /** As the list of printer types shows it. */
  name?: string
  /** Known to one of the two engines only. */
  only?: 'engine' | 'template'
  /** Bytes in one write of a bill, over classic Bluetooth and over Bluetooth LE. */
  sppChunk?: number
  bleChunk?: number
  /** Milliseconds that the printer needs after a packet of firmware on Android. */
  firmwarePause?: number
  /** Dots side by side on its paper, where a label of 60 mm has more. */
  printWidth?: number

  // Columns of the template engine.
  /** Prints no raster pictures: codes are printed by its own commands. */
  hasNoRaster?: true
  /** Answers when a bill has been printed. */
  hasPrintCheck?: true
  /** On iOS a bill goes in large pieces. */
  takesLargePieces?: true
  /** Each label begins with a page width. */
  needsLabelWidth?: true
  /** Prints centred label text at the left. */
  isLeftOnly?: true
  /** Wants the printer password after connecting. */
  needsPassword?: true
  /** The model as which pictures are converted. */
  picturesAs?: number
  /** Cuts the paper after each copy. */
  cutsPaper?: true
  /** On iOS a bill goes command by command. */
  wantsSingleCommands?: true
  /** Knows no pause between copies: the phone waits in its place. */
  hasNoPause?: true
  /** A bill begins with the choice of the logo that the printer keeps. */
  choosesLogo?: true
  /** A bill begins with this, in dots. With a left margin it is not initialised, which would take the margin away. */
  leftMargin?: number
  billWidth?: number
  /** Prints no digits below an EAN-13 code: they are printed as text. */
  hasNoEanDigits?: true
  /** Centres label text on the page instead of right of where it begins. */
  centresOnPage?: true
}

const [zk80, zk110, l53i] = [190, 180, 270]

/** Paper of 58 mm, of which 48 are printed. */
const narrow = {printWidth: 384} as const

/** What the label printers with a large memory have in common. */
const labelPrinter = {
  bleChunk: whole,
  hasPrintCheck: true,
  takesLargePieces: true,
  needsLabelWidth: true,
  centresOnPage: true,
  picturesAs: l53i,
} as const

const models = {
  PRINTER_BIX_80: {id: '80', only: 'engine'},
  PRINTER_BIX: {id: '90', only: 'engine'},
  PRINTER_ZK_80: {id: zk80, name: '芝柯XT423', isLeftOnly: true, needsPassword: true},
  PRINTER_CS_3: {id: 260, name: '芝柯CS3', isLeftOnly: true, hasNoEanDigits: true, picturesAs: zk80},
  PRINTER_ZK_110: {id: zk110, name: '芝柯HDT334', isLeftOnly: true, needsPassword: true},
  SPRT_587: {...narrow, id: 200, name: '思普瑞特 POS587 和 TL21', hasNoRaster: true, hasNoPause: true},
  SPRT_890: {id: 120, name: '思普瑞特890', hasNoRaster: true, cutsPaper: true, wantsSingleCommands: true},
  SPRT_L53I: {id: l53i, name: '思普瑞特 L53i', firmwarePause: 1000, hasPrintCheck: true, choosesLogo: true},
  SPRT_TL54: {...labelPrinter, id: 280, name: '思普瑞特 TL54', firmwarePause: 1000},
  SPRT_TL54_80: {...labelPrinter, id: 290, name: '思普瑞特 TL54_80', firmwarePause: 1000, billWidth: 576},
  SPRT_TL58: {...narrow, id: 440, name: '思普瑞特 TL58', only: 'template', picturesAs: l53i},
  ZK_CC3: {id: 300, name: '芝柯CC3', isLeftOnly: true, picturesAs: zk80},
  ZK_CC4: {id: 310, name: '芝柯CC4', isLeftOnly: true, picturesAs: zk110},
  ZK_CD41: {id: 320, only: 'template', isLeftOnly: true, leftMargin: 32, billWidth: 752},
  SPRT_TL_36: {
    id: 360,
    name: '思普瑞特 L36',
    sppChunk: 4096,
    hasPrintCheck: true,
    needsLabelWidth: true,
    isLeftOnly: true,
    picturesAs: l53i,
  },
  HY_A400: {id: 370},
  HY_N31BT: {id: 380, hasNoRaster: true},
  A80: {id: 410, name: '优博讯K329', bleChunk: whole, takesLargePieces: true, picturesAs: zk80},
  JV_98: {...labelPrinter, id: 460, name: '沃岚98'},
  JV_Z4: {id: 600, name: '沃岚Z4', only: 'template', isLeftOnly: true, picturesAs: zk110},
  SPP_418: {id: 610, name: '毕索龙418', only: 'engine', bleChunk: 182},
} as const satisfies Record<string, PrinterModel>

type Models = typeof models
type Engine = 'engine' | 'template'

/** The members that an engine knows, each with its id. */
type IdsOf<E extends Engine> = {
  readonly [M in keyof Models as Models[M] extends {only: Exclude<Engine, E>} ? never : M]: Models[M]['id']
}

const rows: [string, PrinterModel][] = Object.entries(models)

const knownTo = (engine: Engine) => rows.filter(([, {only}]) => !only || only === engine)

const idsOf = <E extends Engine>(engine: E) =>
  Object.fromEntries(knownTo(engine).map(([member, {id}]) => [member, id])) as IdsOf<E>

export const DeviceType = idsOf('engine')
export const TemplateDeviceType = idsOf('template')

const general = {sppChunk: 8192, bleChunk: 120, firmwarePause: 100}

/** Of a printer that nobody knows it can't be said that it prints pictures. */
const unknown: Omit<PrinterModel, 'id'> = {hasNoRaster: true}

/** How to treat a printer of this type. A type that the engine doesn't know, or none, is treated the general way. */
export function modelOf(id: unknown, engine: Engine = 'engine') {
  const model: Omit<PrinterModel, 'id'> | undefined = knownTo(engine).find(([, {id: known}]) => known === id)?.[1]
  return {...general, ...(model ?? unknown), id}
}

export type PrinterTraits = ReturnType<typeof modelOf>

/** Printers that end a connection by themselves soon. */
const quick: unknown[] = [
  models.PRINTER_ZK_110.id,
  models.PRINTER_ZK_80.id,
  models.PRINTER_CS_3.id,
  models.ZK_CC3.id,
  models.ZK_CC4.id,
  models.JV_Z4.id,
]
/** How many milliseconds a phone keeps a printer after a print: the next one may follow. */
export const releaseDelayOf = (id: unknown) =>
  quick.includes(id) ? {ios: 0, android: 1000} : {ios: 3000, android: 3000}

/** What a user chooses his printer's type from. */
export const printerTypes = rows
  .flatMap(([, {id, name}]) => (name ? {id: Number(id), name} : []))
  .sort((a, b) => a.id - b.id)
