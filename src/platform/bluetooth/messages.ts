/** A printer that the server plays, for phones without one and for a browser. */
export type SimulatedPrinter = {
  id: string
  /** Its Bluetooth name. */
  name: string
  /** What it tells about itself over Bluetooth LE, as base64. */
  manufacturerData: string
}

/** What the phone that a browser stands for is like. */
export type SimulatedPhone = {isBluetoothOff: boolean; isForbidden: boolean}

/** What an app asks of the simulated printers, as JSON over a WebSocket under /printers. Each call is answered once. */
export type PrinterCall = {call: number} & (
  | {do: 'search'}
  | {do: 'phone'}
  | {do: 'connect'; id: string}
  /** Answered when the printer's buffer has taken the last byte: a full buffer keeps the app waiting. */
  | {do: 'write'; id: string; data: string}
  | {do: 'disconnect'; id: string}
)

/** Answers to calls, and what the printers do by themselves. */
export type PrinterNews =
  | {call: number; printers?: SimulatedPrinter[]; phone?: SimulatedPhone}
  | {call: number; error: string}
  /** The link is gone: the printer was switched off, or somebody pulled it away. */
  | {event: 'disconnected'; id: string}
  /** What the printer sends back, as base64. */
  | {event: 'data'; id: string; data: string}
