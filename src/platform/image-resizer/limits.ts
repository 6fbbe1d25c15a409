import type {LocalFile} from '@/platform/transfer'

/** In pixels; `quality` from 0 to 1. */
export type ResizeLimits = {maxWidth: number; maxHeight: number; quality: number}

export type Resized = {file: LocalFile; size: number}

/** The largest size within the limits that keeps the picture's shape; a small picture is never made larger. */
export function fitted(picture: {width: number; height: number}, {maxWidth, maxHeight}: ResizeLimits) {
  const scale = Math.min(1, maxWidth / picture.width, maxHeight / picture.height)
  return {width: Math.round(picture.width * scale), height: Math.round(picture.height * scale)}
}

export const asJpeg = (file: LocalFile, uri: string): LocalFile => ({
  uri,
  name: `${file.name.replace(/\.\w+$/, '')}.jpg`,
  type: 'image/jpeg',
})
