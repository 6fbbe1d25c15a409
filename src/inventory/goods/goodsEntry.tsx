import {observer} from 'mobx-react-lite'
import type {ComponentProps} from 'react'
import {DashedButton} from '@/component/basics/dashed-button'
import {Group} from '@/component/basics/group'
import {inUnits, sumsOf} from '@/core/material/byUnit'
import {MaterialCards, stockUnit} from '@/material'

type Props = Omit<ComponentProps<typeof MaterialCards>, 'removing'> & {
  title: string
  /** Of the button that brings more. */
  addTitle: string
  onAdd: () => void
}

/** A bill's lines as they are entered, and above them how many there are. */
export const GoodsEntry = observer(({title, addTitle, onAdd, ...cards}: Props) => {
  const {groups, rows} = cards.lines
  const total = inUnits(sumsOf(rows, line => line.stockUnitName))
  const {isRead} = cards
  return (
    <>
      <Group title={groups.length ? `${title}　共${groups.length}款 总数${total}` : title}>
        {!isRead && <DashedButton hasPlus title={addTitle} onPress={onAdd} />}
      </Group>
      <MaterialCards {...cards} side={stockUnit} removing={isRead ? undefined : '操作'} />
    </>
  )
})
