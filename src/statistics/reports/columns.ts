import {atRight} from '@/component/quantities/data-table-view/column'

/** So that all of them stand on a phone without being pushed aside. */
const widths: Record<number, number> = {2: 80, 3: 49, 4: 42}

export const figures = <Key extends string>(...columns: [title: string, key: Key][]) =>
  columns.map(([title, key]) => {
    const width = widths[columns.length] ?? 50
    const marginLeft = columns.length > 3 ? 5 : undefined
    return {
      title,
      key,
      textStyle: atRight,
      marginLeft,
      // A title of four signs stands in one line.
      width: columns.length === 3 && title.length > 3 ? width + 4 : width,
    }
  })

export const place = (title: string) => ({title, key: 'index', width: 32}) as const
export const ranking = {title: '排名', key: 'index', width: 32, type: 'ranking'} as const
export const product = (title: string) => ({title, key: 'imageUrls', width: 105, type: 'product'}) as const
