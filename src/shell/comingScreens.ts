/**
 * The screens that are still to come, by area. Each has its route, which opens a page that says so; a screen that gets
 * built moves to `routes.ts`.
 */
export const comingScreens = {
  produce: [
    'FabricListScreen',
    'ShopOrderScreen',
    'ProductionProgressScreen',
    'OrderByProductScreen',
    'RelationProviderListScreen',
    'OrderByProductDetailScreen',
    'UnBindSKUListScreen',
  ],
  purchase: ['BatchPurchaseDetailScreen'],
} as const
