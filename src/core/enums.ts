/** The bills of the purchase editor, and what the awaiting-stock-in screens show. */
export enum BillType {
  FabricPurchase = 0,
  FabricPurchaseOrder = 1,
  /** Stock-in against a purchase order. */
  FabricPurchaseOrderPurin = 2,
  AccessoriesPurchase = 3,
  AccessoriesPurchaseOrder = 4,
  AccessoriesPurchaseOrderPurin = 5,
  CutSheets = 6,
  /** An outsourcing bill whose finished goods are awaited. */
  WattingPurIn = 7,
}

/** The server's type of each kind of dictionary entry. It may arrive as a number: compare its text. */
export enum DictCodes {
  Color = '601',
  SizeGroup = '604',
  /** Also that of size groups. */
  Size = '605',
  Season = '613',
  ExecutiveStandards = '752',
  SecurityCategory = '753',
  Year = '0',
  AccessoriesClass = '13010',
  AccessoriesUnit = '13004',
  SpecialProcess = '13011',
  AccessoriesSpec = '13009',
  Ingredient = '13005',
  UrgentType = '13000',
  PinType = '13006',
  FabricClass = '13008',
  AccessoriesColor = '13014',
  InvInOutReason = '13016',
  OtherCosts = '13017',
  ProductUnit = '633',
  FabricUnit = '13003',
  FabricDosageArea = '13018',
}

/** The server's `matType` is this plus 1. */
export enum MaterialType {
  Fabric = 0,
  Accessories = 1,
  /** Finished garments. */
  Product = 2,
}

export enum InvInoutType {
  In = 1,
  Out = 2,
}

/** Defective goods: sent back to a factory, or taken back into stock. */
export enum RepairType {
  repair = 1,
  in = 2,
}

/** What a style is picked for. */
export enum ChooseMatType {
  /** Setting its piece-rate prices. */
  product = 1,
  repair = 2,
  in = 3,
}

/** The quality of received or stocked pieces. On bills each is a `qualityFlag`: 1, 2, 3. */
export enum ProductType {
  qualified = 'qualified',
  defective = 'defective',
  scraps = 'scraps',
}

/** The server's `billType`, which may arrive as a number or as its text. */
export enum ServerBillType {
  BILL_TYPE_FABRIC_PUR_ORDER = 1000,
  BILL_TYPE_ACCESSORIES_PUR_ORDER = 1100,
  BILL_TYPE_FABRIC_PUR_BILL = 2000,
  BILL_TYPE_ACCESSORIES_PUR_BILL = 2100,
  BILL_TYPE_MAT_PRODUCT_PUR_BILL = 2200,
  BILL_TYPE_FABRIC_PUR_BILL_RETURN = 2300,
  BILL_TYPE_ACCESSORIES_PUR_BILL_RETURN = 2400,
  BILL_TYPE_PRODUCE_PLAN = 3000,
  BILL_TYPE_CROPPING_BILL = 3200,
  BILL_TYPE_PRODUCE_PLAN_INV_BILL = 3300,
  BILL_TYPE_FABRIC_TAKEN_BILL = 4000,
  BILL_TYPE_ACCESSORIES_TAKEN_BILL = 4100,
  BILL_TYPE_FABRIC_TAKEN_BILL_REFUND = 4200,
  BILL_TYPE_ACCESSORIES_TAKEN_BILL_REFUND = 4300,
  BILL_TYPE_PROVIDER_PAYABLE_INVOICE = 5000,
  BILL_TYPE_PROVIDER_PAY_BILL = 5100,
  BILL_TYPE_CLIENT_RECEIVABLE_INVOICE = 5200,
  BILL_TYPE_CLIENT_PAY_BILL = 5300,
  BILL_TYPE_PROCESS_OUT_BILL = 6100,
  BILL_TYPE_PROCESS_RECEIVE_BILL = 6200,
  BILL_TYPE_INV_MOVE_OUT_BILL = 7100,
  BILL_TYPE_INV_MOVE_IN_BILL = 7200,
  BILL_TYPE_INV_ADJUST_BILL = 7300,
  BILL_TYPE_INV_IN_OUT_BILL = 7400,
  BILL_TYPE_SALES_ORDER = 8100,
  BILL_TYPE_SALES_DELIVER_BILL = 9100,
  BILL_TYPE_ADVANCE_RECEIPT_BILL = 9200,
  BILL_TYPE_DEFECTIVE_REPAIR_BILL = 10100,
  BILL_TYPE_DEFECTIVE_REPAIR_RECEIVE_BILL = 10200,
  BILL_TYPE_FIN_TRADER_BALANCE_ADJUST_BILL = 10300,
}

/** For which a supplier or a processing factory is owed: each is offered by the filter of what he is owed, and opened from there. */
export type PayableBillType =
  | ServerBillType.BILL_TYPE_FABRIC_PUR_BILL
  | ServerBillType.BILL_TYPE_FABRIC_PUR_BILL_RETURN
  | ServerBillType.BILL_TYPE_ACCESSORIES_PUR_BILL
  | ServerBillType.BILL_TYPE_ACCESSORIES_PUR_BILL_RETURN
  | ServerBillType.BILL_TYPE_MAT_PRODUCT_PUR_BILL
  | ServerBillType.BILL_TYPE_PROCESS_RECEIVE_BILL
  | ServerBillType.BILL_TYPE_FIN_TRADER_BALANCE_ADJUST_BILL

/** A dictionary entry: a colour, a size, a unit, a category ... */
export type DictType = {
  id?: number
  typeId?: number | string
  /** By which other records refer to the entry. */
  codeValue?: string
  codeName?: string
  /** The user's own short code. */
  bizCode?: string
  /** The `codeValue` of the entry that this one belongs to. */
  parentCode?: string
  /** What only this kind of entry has; the server gives it as JSON text. */
  props?: string | Record<string, unknown>
  flag?: number
  showOrder?: number
  namepy?: string
  qzCaption?: Record<string, string>
}

/** One colour of a fabric, or one measure of an accessory, on a bill. What is typed is held as text. */
export type SKUItem = {
  /** The id of the SKU, for fabric and accessories alike. */
  fabricSkuId?: number | string
  fabricId?: number | string
  accessoriesId?: number | string
  code?: string
  name?: string
  colorId?: number | string
  colorCode?: string
  hexColor?: string
  spec?: number | string
  specName?: string
  spec2Id?: number | string
  spec2?: string
  unit?: number | string
  unitName?: string
  providerId?: number | string
  provider?: string
  price?: number | string
  num?: number | string
  total?: number | string
  batchNo?: string
  rem?: string
}
