import {useRef} from 'react'
import {Keyboard, View} from 'react-native'
import {SortableCells} from '@/component/basics/gestures'
import {r, usePageWidth} from '@/component/basics/theme'
import {ActionSheet} from '@/component/dialogs/action-sheet'
import {alert} from '@/component/dialogs/alert'
import {busy} from '@/component/dialogs/busy'
import {moved} from '@/component/lists/sortable-rows/moved'
import {browseImages} from '@/component/pictures/image-browser'
import {DocSvc} from '@/core/doc/docSvc'
import {useGlobalData} from '@/core/inject'
import {asksForCamera, pickImages, takePicture} from '@/platform/image-picker'
import {AddCell, PictureCell} from './cells'
import {columnsFor} from './columns'
import {type CellsProps, StillCells} from './stillCells'
import {type ImageDoc, uploadImages} from './uploadImages'

export type {ImageDoc} from './uploadImages'

type Props = {
  originDocArray: ImageDoc[]
  /** Given the whole new list after every change. */
  onSourceChange?: (docs: ImageDoc[]) => void
  maxNumberOFImage?: number
  numberOFCol?: number
  itemMargin?: number
  imageBorderRadius?: number
}

/** Its place among the sources. */
const album = 0

/** The pictures of a record that is being edited: add, look at, hold to move, remove. New ones are uploaded at once. */
export function ImageGridUploader({originDocArray: docs, onSourceChange, itemMargin = 10, ...props}: Props) {
  const {maxNumberOFImage: most = 9, numberOFCol, imageBorderRadius: radius} = props
  const docSvc = useGlobalData(DocSvc)
  const pageWidth = usePageWidth()
  const latestDocs = useRef(docs)
  latestDocs.current = docs
  const room = most - docs.length

  async function add() {
    Keyboard.dismiss()
    const source = asksForCamera
      ? await ActionSheet.showActionSheetWithOptions({options: ['从相册选择', '拍照']})
      : album
    if (source === undefined) return
    const pick = () => (source === album ? pickImages(room) : takePicture())
    const picked = (await busy(pick, {quiet: true}))?.value ?? []
    if (!picked.length) return
    const uploaded = await uploadImages(picked.slice(0, room), docSvc.uploadImage)
    if (!uploaded) return
    const {added, refusal} = uploaded
    if (added.length) onSourceChange?.([...latestDocs.current, ...added])
    await alert(refusal ?? (picked.length > room ? `最多只能添加${most}张图片` : undefined))
  }
  function move(from: number, to: number) {
    const sorted = moved(docs, from, to)
    if (sorted) onSourceChange?.(sorted)
  }
  function browse(place: number) {
    Keyboard.dismiss()
    browseImages(docs, place)
  }

  const cells: CellsProps['cells'] = docs.map((doc, place) => ({
    key: doc.fileid || doc.uri,
    content: (
      <PictureCell
        uri={doc.uri}
        place={place}
        radius={radius}
        onPress={() => browse(place)}
        onMove={by => move(place, place + by)}
        onRemove={() => onSourceChange?.(docs.filter((_, at) => at !== place))}
      />
    ),
  }))
  if (room > 0)
    cells.push({
      key: 'add',
      content: <AddCell count={docs.length} most={most} radius={radius} onPress={add} />,
      isLast: true,
    })
  const Cells = docs.length > 1 ? SortableCells : StillCells
  return (
    <View style={{paddingHorizontal: r(12), paddingVertical: itemMargin}}>
      <Cells columns={columnsFor(numberOFCol, itemMargin, pageWidth)} gap={itemMargin} cells={cells} onMove={move} />
    </View>
  )
}
