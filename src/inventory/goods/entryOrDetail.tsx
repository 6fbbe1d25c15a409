import {useRoute} from '@react-navigation/native'
import type {ComponentType} from 'react'

/** Bills that are entered once and then only read: with an `id` the route shows the saved one. */
export const entryOrDetail = (Entry: ComponentType, Detail: ComponentType) =>
  function EntryOrDetail() {
    const {id} = (useRoute().params ?? {}) as {id?: unknown}
    return id === undefined ? <Entry /> : <Detail />
  }
