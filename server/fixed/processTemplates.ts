export type ProcessTemplate = {id: number; name: string; productionType: 1 | 2; consumerMatTypeBit: number}

type Entry = [id: number, name: string, consumerMatTypeBit?: number]

const made = (productionType: 1 | 2, entries: Entry[]): ProcessTemplate[] =>
  entries.map(([id, name, consumerMatTypeBit = 0]) => ({id, name, productionType, consumerMatTypeBit}))

/**
 * The usual processes of garments from cloth (1) and from yarn (2), which a factory copies into its own. The ids stay
 * for good: copies keep them.
 */
export const processTemplates: ProcessTemplate[] = [
  ...made(1, [
    [1, '裁剪', 1],
    [2, '粘衬', 2],
    [3, '印花'],
    [4, '绣花'],
    [5, '车缝', 2],
    [6, '锁边'],
    [7, '锁眼钉扣', 2],
    [8, '水洗'],
    [9, '剪线'],
    [10, '整烫'],
    [11, '检验'],
    [12, '包装', 2],
  ]),
  ...made(2, [
    [101, '横机织片', 1],
    [102, '套口'],
    [103, '手缝', 2],
    [104, '挑缝'],
    [105, '平车', 2],
    [106, '缩绒'],
    [107, '水洗柔软'],
    [108, '烫衣'],
    [109, '查片'],
    [110, '成衣检验'],
    [111, '挂牌包装', 2],
  ]),
]
