import type {Pixels, Size} from './pixels'

export async function pixelsOf(_url: string, _size: Size): Promise<Pixels> {
  throw new Error('手机上暂不支持打印图片')
}
