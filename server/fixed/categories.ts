type Category = {code: number; value: string; items: Category[]}

/** Styles keep a category's code. So names may change here, numbers never, and new entries go to a list's end. */
const lists: Record<number, [name: string, ...entries: string[]]> = {
  1: ['上装', 'T恤', '衬衫', '卫衣', '针织衫', '毛衣', '开衫', '背心', '马甲'],
  2: ['外套', '夹克', '西装', '风衣', '大衣', '棉衣', '羽绒服', '冲锋衣'],
  3: ['下装', '休闲裤', '牛仔裤', '西裤', '运动裤', '短裤'],
  4: ['裙装', '连衣裙', '半身裙', '背带裙'],
  5: ['家居服', '睡衣', '睡裙', '家居套装'],
  6: ['内衣', '保暖内衣', '打底衫', '内裤'],
  7: ['婴幼儿', '连体衣', '爬服', '肚兜'],
  8: ['工作服', '工装上衣', '工装裤', '连体工装'],
  9: ['校服', '校服上衣', '校服裤', '校服裙'],
  10: ['帽巾', '针织帽', '围巾', '披肩'],
  11: ['手足', '手套', '袜子'],
}
const groups: [number: number, name: string, lists: number[]][] = [
  [1, '女装', [1, 2, 3, 4, 5, 6]],
  [2, '男装', [1, 2, 3, 5, 6]],
  [3, '童装', [1, 2, 3, 4, 5, 6, 7]],
  [4, '职业装', [8, 9]],
  [5, '配饰', [10, 11]],
]

/** 10203 is the third entry of list 2 in group 1. */
export const categoryTree: Category[] = groups.map(([group, value, numbers]) => ({
  code: group,
  value,
  items: numbers.map(number => {
    const code = group * 100 + number
    const [value = '', ...entries] = lists[number] ?? []
    return {code, value, items: entries.map((value, i) => ({code: code * 100 + i + 1, value, items: []}))}
  }),
}))

const named = ({code, value, items}: Category): [number, string][] => [[code, value], ...items.flatMap(named)]

/** For fields that hold a category: `code(categoryNames)`. */
export const categoryNames: Record<number, string> = Object.fromEntries(categoryTree.flatMap(named))
