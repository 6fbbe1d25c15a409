/** The names of bills' states, by the fields in which they stand: `code(states.receiptFlag)`. */
export const states = {
  /** Purchase orders, and outsourcing bills whose garments come into stock. */
  receiptFlag: {0: '未入库', 1: '部分入库', 2: '全部入库', 3: '已终结'},
  /** Sales orders. */
  deliverFlag: {0: '未发货', 1: '部分发货', 2: '全部发货'},
  /** Outsourcing bills of one process. */
  receiveFlag: {0: '未接收', 1: '部分接收', 2: '全部接收', 3: '已终结'},
  croppingFlag: {0: '未裁剪', 1: '裁剪中', 2: '已裁完', 3: '已结束'},
  producePlanFlag: {0: '未生效', 1: '生产中', 3: '已结束', [-1]: '已作废'},
  /** Bundles: cut, with a worker, handed in after the last process. */
  produceFlag: {0: '待加工', 1: '加工中', 2: '已完成'},
} satisfies Record<string, Record<number, string>>

/** The same of a bundle for code. */
export const bundleState = {waiting: 0, handedOut: 1, done: 2} as const
/** What a worker did with a bundle, as its track says it. */
export const handling = {out: 1, over: 2, back: 3}
