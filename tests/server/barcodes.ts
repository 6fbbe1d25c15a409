import {readFileSync} from 'node:fs'
import {prepareZXingModule, readBarcodes} from 'zxing-wasm/reader'

const wasm = readFileSync('node_modules/zxing-wasm/dist/reader/zxing_reader.wasm')
prepareZXingModule({overrides: {wasmBinary: wasm.buffer as ArrayBuffer}})

/** What a reader that is not ours finds in a picture: "EAN13 4006381333931". */
export async function codesIn(picture: Blob | ImageData): Promise<string[]> {
  return (await readBarcodes(picture)).map(({format, text}) => `${format} ${text}`)
}
