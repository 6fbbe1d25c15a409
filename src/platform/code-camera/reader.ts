import {BarcodeDetector, type DetectedBarcode, prepareZXingModule, purgeZXingModule} from 'barcode-detector/ponyfill'
import program from 'zxing-wasm/reader/zxing_reader.wasm'
import type {CodeRead} from './codeCamera'

// From the app's own server: by itself it would ask a foreign one.
const overrides = {locateFile: () => program}

export async function loadReader() {
  try {
    await prepareZXingModule({overrides, fireImmediately: true})
    // Made any earlier, it would begin with the foreign one.
    const detector = new BarcodeDetector()
    return (video: HTMLVideoElement) => codesIn(video, detector)
  } catch (error) {
    // It would keep the failure for good.
    purgeZXingModule()
    throw error
  }
}

/** Those in the picture, the one that the user aims at first. */
async function codesIn(video: HTMLVideoElement, detector: BarcodeDetector): Promise<CodeRead[]> {
  const fromMiddle = ({boundingBox: {x, y, width, height}}: DetectedBarcode) =>
    Math.hypot(x + width / 2 - video.videoWidth / 2, y + height / 2 - video.videoHeight / 2)
  const codes = await detector.detect(video)
  return codes
    .sort((a, b) => fromMiddle(a) - fromMiddle(b))
    .map(({rawValue, format}) => ({text: rawValue, type: format.replace(/_(code)?/, '')}))
}
