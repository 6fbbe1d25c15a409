/** What one field may point at although it stands in several tables, and by which column it is called. */
export const viewCaptions = {bill: 'billNo', trader: 'name'} as const

export type View = keyof typeof viewCaptions

/** The table `bill` is written with every bill and so needs no view. */
export const views: Partial<Record<View, string>> = {
  trader: `
    select id, factoryId, flag, name, 2 traderType, 20 + typeId traderSubType from provider
    union all select id, factoryId, flag, name, 3, 31 from processingFactory
    union all select id, factoryId, flag, name, 4, 41 from client`,
}
