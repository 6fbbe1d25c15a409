/**
 * An app says beside what it saves which fields its form has, and of these what it leaves out is emptied. The first ones
 * said nothing: their forms had these. A field that came later isn't here, so that they leave it as it is: never add any.
 */
const first: Record<string, string> = {
  dictGroup: 'groupName typeId details',
  'dictGroup.details': 'codeValue',
  process: 'name',
  processFlow: 'name details',
  'processFlow.details': 'processId showOrder',
  piecePrice: 'matProductId salaryRerunStartDate details',
  'piecePrice.details': 'processId startDate price',
  advanceReceipt: 'clientId money remark',
  finAccount: 'typeId name bankName acctNo',
  garmentPurBill: 'providerId invId recorderId purTime remark details',
  'garmentPurBill.details': 'productId spec1Id spec2Id num price',
  accessories: 'code name numUnitIds classId imgIds spec1Ids spec2Ids purchaseProperties details',
  'accessories.purchaseProperties': 'providerId price',
  'accessories.details': 'spec1Id spec2Id price',
  fabric:
    'code name numUnit airGap fabricWidth yarnCount composition fabricWeight classId price imgIds purchaseProperties details',
  'fabric.purchaseProperties': 'providerId price colorCardId',
  'fabric.details': 'colorId',
  style:
    'code name imgIds lineDraftImgIds srcType providerClientId productionType spec1Ids spec2Ids spec2GroupId costSpec2Id processesFlowId classId year season numUnitId execStdId securityCatId salePrice fabricIngredient liningIngredient fillerIngredient designer patternMaker technologist carTypesetter paperMaker sampleFlag sampleCode remark overallAttrition accessoriesOverallAttrition accessoriesSplitSpecs spec2FabricWeightMapping fabrics accessories processes otherCosts skus',
  'style.fabrics': 'fabricId colorId dosage attrition productSpec1Id showOrder dosageArea',
  'style.accessories': 'accessoriesId spec1Id spec2Id dosage attrition productSpec1Id productSpec2Id',
  'style.processes': 'processFlowId processId price',
  'style.otherCosts': 'costTypeId money',
  client: 'name code level phone addressDetail remark',
  inventory: 'name typeId depId remark',
  processingFactory: 'name code typeId needleTypes phone addressDetail remark',
  provider: 'name code level typeId phone addressDetail remark bankCard bankName',
  role: 'name',
  staff: 'name code phone staffType depId roleIds processIds bankCard bankName',
  processOutBill: 'price remark processVuzavadId deliveryDate details',
  'processOutBill.details': 'spec1Id spec2Id num',
  processReceiveBill: 'price remark details',
  'processReceiveBill.details': 'spec1Id spec2Id qualityFlag num',
  planRecord: 'remark details',
  'planRecord.details': 'spec1Id spec2Id num',
  producePlan:
    'clientId plannedDeliveryDate urgencyFlag produceMethod inputType processesFlowId processPrice outCroppingBillNo attachmentDocId remark inputFabrics sizeRates processes fabrics accessories',
  'producePlan.fabrics': 'fabricId colorId dosage attrition productSpec1Id showOrder dosageArea',
  'producePlan.accessories': 'accessoriesId spec1Id spec2Id dosage attrition productSpec1Id productSpec2Id',
  fabricPurOrder: 'providerId buyerId invId deliveryDate purTime remark details',
  'fabricPurOrder.details': 'fabricId colorId num originalNumUnitId price remark',
  accessoriesPurOrder: 'providerId buyerId invId deliveryDate purTime remark details',
  'accessoriesPurOrder.details': 'accessoriesId spec1Id spec2Id num originalNumUnitId price remark',
  fabricPurBill: 'providerId partnerBillNo buyerId invId purTime remark details',
  'fabricPurBill.details':
    'fabricId colorId num originalNum originalNumUnitId stockConversionRate airGap price batchNo remark',
  accessoriesPurBill: 'providerId partnerBillNo buyerId invId purTime remark details',
  'accessoriesPurBill.details':
    'accessoriesId spec1Id spec2Id num originalNum originalNumUnitId stockConversionRate airGap price batchNo remark',
  salesOrder: 'clientId orderTime plannedDeliveryDate remark details',
  'salesOrder.details': 'productId spec1Id spec2Id num price',
}

/**
 * Split on single spaces, so a second space in a list would add an empty name. The key is a kind
 * of record, or the kind, a dot and the list whose lines are meant, and both key and field must
 * match whole: `startDate` under `piecePrice.details` is found, while under `piecePrice` it isn't,
 * as only `salaryRerunStartDate` stands there. A place or field not listed gives false, so what
 * such an app leaves out there isn't emptied. The name of a list, such as `details`, stands among
 * the fields of its owner, since leaving out the whole list empties it too.
 */
const fields = new Map(Object.entries(first).map(([place, names]) => [place, new Set(names.split(' '))]))

/** Whether an app that says nothing of its form empties this field, or list of lines, by leaving it out. */
export const isEmptied = (place: string, name: string) => !!fields.get(place)?.has(name)
