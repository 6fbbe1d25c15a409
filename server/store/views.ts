/** What one field may point at although it stands in several tables, and by which column it is called. */
export const viewCaptions = {bill: 'billNo', trader: 'name', processor: 'name', goods: 'name', sku: 'id'} as const

/** By what else they are searched. */
export const viewSearch: {[V in View]?: string[]} = {goods: ['code', 'title']}

/** For `of` of a `ref`: the column that says of which type something is, and what the types are called. */
export const viewTypes: {[V in View]?: {name: string; names: Record<number, string>}} = {
  goods: {name: 'matType', names: {1: '面料', 2: '辅料', 3: '成衣'}},
}

export type View = keyof typeof viewCaptions

/** The table `bill` is written with every bill and so needs no view. */
export const views: Partial<Record<View, string>> = {
  trader: `
    select id, factoryId, flag, name, 2 traderType, 20 + typeId traderSubType from provider
    union all select id, factoryId, flag, name, 3, 31 from processingFactory
    union all select id, factoryId, flag, name, 4, 41 from client`,
  /** Whoever does a process: a factory, or a worker of the house. */
  processor: `
    select id, factoryId, flag, name, 3 processorTypeId from processingFactory
    union all select id, factoryId, flag, label, 1 from staff where staffType = 2`,
  goods: `
    select id, factoryId, flag, name, code, name title, 1 matType from fabric
    union all select id, factoryId, flag, name, code, name, 2 from accessories
    union all select id, factoryId, flag, label, code, name, 3 from style`,
  /**
   * In what all goods come, under the keys of the stock ledger. A fabric without colour numbers is one itself. Garments may
   * lie somewhere in a colour in which their style no longer comes: they are moved and counted like all others.
   */
  sku: `
    select id, billId matId, colorId spec1, 0 spec2 from fabric_details
    union all select id, id, 0, 0 from fabric where not exists (select 1 from fabric_details where billId = fabric.id)
    union all select id, billId, spec1Id, spec2Id from accessories_details
    union all select sku.id, billId, spec1Id, spec2Id from style_skus sku join style on style.id = billId
      where instr(',' || spec1Ids || ',', ',' || spec1Id || ',') and instr(',' || spec2Ids || ',', ',' || spec2Id || ',')
        or exists (select 1 from stock where stock.factoryId = style.factoryId and matId = style.id
          and spec1 = spec1Id and spec2 = spec2Id and num <> 0)`,
}
