CREATE TABLE last_id(id integer not null) strict;
CREATE TABLE last_number( factoryId integer, prefix text, number integer not null, primary key(factoryId, prefix)) strict, without rowid;
CREATE TABLE done( userId integer, operation text, hashKey text, answer text not null, at text not null, primary key(userId, operation, hashKey)) strict, without rowid;
CREATE TABLE bill( id integer primary key, factoryId integer not null, type integer not null, kind text not null, billNo text not null, partnerBillNo text, billTime text not null, flag integer not null, ver integer not null) strict;
CREATE TABLE factory( id integer primary key, epid text not null unique, unitId text not null, uniCode text not null, partialCode text not null, tenantName text not null, headImgId text) strict;
CREATE TABLE password(userId integer primary key, secret text not null) strict;
CREATE TABLE session( id text primary key, userId integer not null, factoryId integer not null, at text not null) strict, without rowid;
CREATE TABLE device( cid text primary key, userId integer not null, facts text not null, at text not null) strict, without rowid;
CREATE TABLE invitation( token text primary key, factoryId integer not null, processorId integer not null, at text not null, unique(factoryId, processorId)) strict, without rowid;
CREATE TABLE document( token text primary key, factoryId integer not null, content text not null, at text not null, unique(factoryId, content)) strict, without rowid;
CREATE TABLE file( id text primary key, factoryId integer not null, name text not null, type text not null, at text not null ) strict, without rowid;
CREATE TABLE stock_move( id integer primary key, billId integer not null, billType integer not null, time text not null, day text not null generated always as (substr(time, 1, 10)) virtual, factoryId integer not null, matId integer not null, spec1 integer not null, spec2 integer not null, batchNo text not null, holder integer not null, quality integer not null, matType integer not null, num integer not null, at text not null) strict;
CREATE TABLE stock( factoryId integer not null, matId integer not null, spec1 integer not null, spec2 integer not null, batchNo text not null, holder integer not null, quality integer not null, matType integer not null, num integer not null, primary key(factoryId, matId, spec1, spec2, batchNo, holder, quality, matType)) strict, without rowid;
CREATE TABLE money_move( id integer primary key, billId integer not null, billType integer not null, time text not null, day text not null generated always as (substr(time, 1, 10)) virtual, factoryId integer not null, owner integer not null, account text not null, forBill integer not null, cents integer not null, at text not null) strict;
CREATE TABLE balance( factoryId integer not null, owner integer not null, account text not null, forBill integer not null, cents integer not null, primary key(factoryId, owner, account, forBill)) strict, without rowid;
CREATE TABLE "client"(id integer primary key, factoryId integer not null, "flag" integer, "ver" integer, "createdDate" text, "createdBy" integer, "updatedDate" text, "name" text not null default '', "code" text, "level" integer, "phone" text, "addressDetail" text, "remark" text) strict;
CREATE TABLE "department"(id integer primary key, factoryId integer not null, "flag" integer, "ver" integer, "createdDate" text, "createdBy" integer, "updatedDate" text, "name" text not null default '', "code" text, "parentId" integer) strict;
CREATE TABLE "dict"(id integer primary key, factoryId integer not null, "flag" integer, "ver" integer, "createdDate" text, "createdBy" integer, "updatedDate" text, "typeId" text not null default '', "codeName" text not null default '', "codeValue" text not null default '', "bizCode" text, "parentCode" text, "showOrder" integer, "namepy" text not null default '', "props" text, "providerId" integer, "vuzavadId" integer) strict;
CREATE TABLE "dictGroup"(id integer primary key, factoryId integer not null, "flag" integer, "ver" integer, "createdDate" text, "createdBy" integer, "updatedDate" text, "groupName" text not null default '', "typeId" text not null default '') strict;
CREATE TABLE "dictGroup_details"(id integer primary key, billId integer not null references "dictGroup"(id), "codeValue" integer not null default 0) strict;
CREATE TABLE "fabric"(id integer primary key, factoryId integer not null, "flag" integer, "ver" integer, "createdDate" text, "createdBy" integer, "updatedDate" text, "code" text not null default '', "name" text not null default '', "typeId" integer, "imgIds" text, "remark" text) strict;
CREATE TABLE "fabric_details"(id integer primary key, billId integer not null references "fabric"(id), "colorId" integer not null default 0) strict;
CREATE TABLE "fabricPurBill"(id integer primary key, factoryId integer not null, "flag" integer, "ver" integer, "createdDate" text, "createdBy" integer, "updatedDate" text, "billNo" text not null default '', "billTime" text, "providerId" integer not null default 0, "partnerBillNo" text, "buyerId" integer, "invId" integer not null default 0, "purTime" text, "remark" text, "srcType" integer, "totalNum" integer not null default 0, "totalSum" integer not null default 0) strict;
CREATE TABLE "fabricPurBill_details"(id integer primary key, billId integer not null references "fabricPurBill"(id), "fabricId" integer not null default 0, "colorId" integer, "num" integer not null default 0, "originalNum" integer, "originalNumUnitId" integer, "stockConversionRate" integer, "airGap" integer, "price" integer, "stockPrice" integer, "batchNo" text, "remark" text, "total" integer not null default 0) strict;
CREATE TABLE "finAccount"(id integer primary key, factoryId integer not null, "flag" integer, "ver" integer, "createdDate" text, "createdBy" integer, "updatedDate" text, "typeId" integer not null default 0, "name" text not null default '', "bankName" text, "acctNo" text not null default '', "money" integer) strict;
CREATE TABLE "inventory"(id integer primary key, factoryId integer not null, "flag" integer, "ver" integer, "createdDate" text, "createdBy" integer, "updatedDate" text, "name" text not null default '', "typeId" integer not null default 0, "depId" integer, "remark" text) strict;
CREATE TABLE "orderDemand"(id integer primary key, factoryId integer not null, "flag" integer, "ver" integer, "createdDate" text, "createdBy" integer, "updatedDate" text, "clientId" integer not null default 0, "num" integer not null default 0, "partnerOrderDate" text, "partnerOrderDetailId" text, "partnerSpuCode" text, "partnerSpuName" text, "partnerSpec1Name" text, "partnerSpec2Name" text, "localSpuId" integer, "localSpec1Id" integer, "localSpec2Id" integer, "planId" integer not null default 0) strict;
CREATE TABLE "parameter"(id integer primary key, factoryId integer not null, "flag" integer, "ver" integer, "createdDate" text, "createdBy" integer, "updatedDate" text, "code" text not null default '', "val" text) strict;
CREATE TABLE "planStockIn"(id integer primary key, factoryId integer not null, "flag" integer, "ver" integer, "createdDate" text, "createdBy" integer, "updatedDate" text, "billNo" text not null default '', "billTime" text, "producePlanId" integer, "recorderId" integer, "rem" text, "totalQualifiedNum" integer not null default 0, "totalDefectNum" integer not null default 0, "totalScrapNum" integer not null default 0) strict;
CREATE TABLE "planStockIn_details"(id integer primary key, billId integer not null references "planStockIn"(id), "producePlanId" integer not null default 0, "productId" integer, "spec1Id" integer not null default 0, "spec2Id" integer not null default 0, "invId" integer not null default 0, "qualityFlag" integer not null default 0, "num" integer not null default 0) strict;
CREATE TABLE "printConfig"(id integer primary key, factoryId integer not null, "flag" integer, "ver" integer, "createdDate" text, "createdBy" integer, "updatedDate" text, "clientDeviceNo" integer, "connectTypeId" integer not null default 0, "printChannelId" integer, "printerTypeId" integer, "scene" text, "code" text, "params" text) strict;
CREATE TABLE "process"(id integer primary key, factoryId integer not null, "flag" integer, "ver" integer, "createdDate" text, "createdBy" integer, "updatedDate" text, "name" text not null default '', "code" text not null default '', "consumerMatTypeBit" integer, "templateId" integer not null default 0) strict;
CREATE TABLE "processFlow"(id integer primary key, factoryId integer not null, "flag" integer, "ver" integer, "createdDate" text, "createdBy" integer, "updatedDate" text, "name" text not null default '') strict;
CREATE TABLE "processFlow_details"(id integer primary key, billId integer not null references "processFlow"(id), "processId" integer not null default 0, "showOrder" integer) strict;
CREATE TABLE "processingFactory"(id integer primary key, factoryId integer not null, "flag" integer, "ver" integer, "createdDate" text, "createdBy" integer, "updatedDate" text, "name" text not null default '', "code" text, "typeId" integer, "needleTypes" text, "phone" text, "addressDetail" text, "remark" text, "processIds" text, "bankCard" text, "bankName" text, "relTenantId" integer not null default 0) strict;
CREATE TABLE "producePlan"(id integer primary key, factoryId integer not null, "flag" integer, "ver" integer, "createdDate" text, "createdBy" integer, "updatedDate" text, "billNo" text not null default '', "billTime" text, "productId" integer not null default 0, "clientId" integer, "plannedDeliveryDate" text not null default '', "urgencyFlag" integer, "produceMethod" integer, "inputType" integer, "processesFlowId" integer, "processPrice" integer, "outCroppingBillNo" text, "attachmentDocId" text, "remark" text, "plannedNum" integer not null default 0, "fabricPurFlag" integer not null default 0, "accessoriesPurFlag" integer not null default 0, "fabricTakenFlag" integer not null default 0, "accessoriesTakenFlag" integer not null default 0, "accessoriesTakenStrategy" integer not null default 0, "inputFabrics" text, "sizeRates" text) strict;
CREATE TABLE "producePlan_products"(id integer primary key, billId integer not null references "producePlan"(id), "spec1Id" integer not null default 0, "spec2Id" integer not null default 0, "num" integer not null default 0) strict;
CREATE TABLE "producePlan_processes"(id integer primary key, billId integer not null references "producePlan"(id), "processId" integer) strict;
CREATE TABLE "provider"(id integer primary key, factoryId integer not null, "flag" integer, "ver" integer, "createdDate" text, "createdBy" integer, "updatedDate" text, "name" text not null default '', "code" text, "level" integer, "typeId" integer not null default 0, "phone" text, "addressDetail" text, "remark" text, "bankCard" text, "bankName" text) strict;
CREATE TABLE "providerPayBill"(id integer primary key, factoryId integer not null, "flag" integer, "ver" integer, "createdDate" text, "createdBy" integer, "updatedDate" text, "billNo" text not null default '', "billTime" text, "traderId" integer not null default 0, "traderType" integer, "acctId" integer, "bankName" text, "bankCard" text, "remark" text, "totalMoney" integer, "favorMoney" integer) strict;
CREATE TABLE "providerPayBill_details"(id integer primary key, billId integer not null references "providerPayBill"(id), "relBillId" integer not null default 0, "relBillVer" integer, "payMoney" integer, "favorMoney" integer, "relBillNo" text not null default '', "origBillType" integer not null default 0, "settlementMoney" integer not null default 0) strict;
CREATE TABLE "role"(id integer primary key, factoryId integer not null, "flag" integer, "ver" integer, "createdDate" text, "createdBy" integer, "updatedDate" text, "name" text not null default '', "code" text not null default '', "funcCodes" text not null default '', "columnRights" text) strict;
CREATE TABLE "staff"(id integer primary key, factoryId integer not null, "flag" integer, "ver" integer, "createdDate" text, "createdBy" integer, "updatedDate" text, "name" text not null default '', "code" text, "phone" text, "staffType" integer not null default 0, "depId" integer, "roleIds" text, "processIds" text, "bankCard" text, "bankName" text, "authPhone" text not null default '') strict;
CREATE TABLE "style"(id integer primary key, factoryId integer not null, "flag" integer, "ver" integer, "createdDate" text, "createdBy" integer, "updatedDate" text, "code" text, "name" text not null default '', "imgIds" text, "lineDraftImgIds" text, "srcType" integer, "providerClientId" integer, "productionType" integer, "spec1Ids" text not null default '', "spec2Ids" text not null default '', "spec2GroupId" integer, "costSpec2Id" integer, "processesFlowId" integer, "classId" integer, "year" integer, "season" integer, "numUnitId" integer, "execStdId" integer, "securityCatId" integer, "salePrice" integer, "fabricIngredient" text, "liningIngredient" text, "fillerIngredient" text, "designer" integer, "patternMaker" integer, "technologist" integer, "carTypesetter" integer, "paperMaker" integer, "sampleFlag" integer, "sampleCode" text, "remark" text, "overallAttrition" integer, "accessoriesOverallAttrition" integer, "accessoriesSplitSpecs" integer, "spec2FabricWeightMapping" text, "processPrice" integer not null default 0, "fabricConfigFlag" integer not null default 0, "accessoriesConfigFlag" integer not null default 0) strict;
CREATE TABLE "style_processes"(id integer primary key, billId integer not null references "style"(id), "processFlowId" integer, "processId" integer not null default 0, "price" integer) strict;
CREATE TABLE "style_otherCosts"(id integer primary key, billId integer not null references "style"(id), "costTypeId" integer not null default 0, "money" integer) strict;
CREATE TABLE "style_skus"(id integer primary key, billId integer not null references "style"(id), "spec1Id" integer, "spec2Id" integer, "barcode" text not null default '') strict;
insert into "last_id"(id) values
  (1059);
insert into "last_number"(factoryId, prefix, number) values
  (1001, 'FK270102', 1),
  (1001, 'MR270102', 1),
  (1001, 'SC270102', 2),
  (1001, 'SR270102', 2);
insert into "bill"(id, factoryId, type, kind, billNo, partnerBillNo, billTime, flag, ver) values
  (1042, 1001, 2000, 'fabricPurBill', 'MR2701020001', null, '2027-01-02 03:45:13', 1, 2),
  (1044, 1001, 5100, 'providerPayBill', 'FK2701020001', null, '2027-01-02 03:45:13', 1, 1),
  (1050, 1001, 3000, 'producePlan', 'SC2701020001', null, '2027-01-02 03:45:13', 1, 2),
  (1053, 1001, 3000, 'producePlan', 'SC2701020002', null, '2027-01-02 03:45:13', -1, 2),
  (1056, 1001, 3300, 'planStockIn', 'SR2701020001', null, '2027-01-02 03:45:13', 1, 1),
  (1058, 1001, 3300, 'planStockIn', 'SR2701020002', null, '2027-01-02 03:45:13', -1, 2);
insert into "factory"(id, epid, unitId, uniCode, partialCode, tenantName, headImgId) values
  (1001, '689029b7-c355-4759-badf-c203dfd48cdd', '1002', 'HF1001', '1001', '我的制衣厂', null);
insert into "stock_move"(id, billId, billType, time, factoryId, matId, spec1, spec2, batchNo, holder, quality, matType, num, at) values
  (1, 1042, 2000, '2027-01-02 03:45:13', 1001, 1040, 1035, 0, '', 1036, 1, 1, 500000, '2027-01-02 03:45:13'),
  (2, 1056, 3300, '2027-01-02 03:45:13', 1001, 1046, 1032, 1033, '', 1037, 1, 3, 40000, '2027-01-02 03:45:13'),
  (3, 1058, 3300, '2027-01-02 03:45:13', 1001, 1046, 1032, 1033, '', 1037, 1, 3, 30000, '2027-01-02 03:45:13'),
  (4, 1058, 3300, '2027-01-02 03:45:13', 1001, 1046, 1032, 1033, '', 1037, 1, 3, -30000, '2027-01-02 03:45:13');
insert into "stock"(factoryId, matId, spec1, spec2, batchNo, holder, quality, matType, num) values
  (1001, 1040, 1035, 0, '', 1036, 1, 1, 500000),
  (1001, 1046, 1032, 1033, '', 1037, 1, 3, 40000);
insert into "money_move"(id, billId, billType, time, factoryId, owner, account, forBill, cents, at) values
  (1, 1041, 0, '2027-01-02 03:45:13', 1001, 1041, 'cash', 0, 100000, '2027-01-02 03:45:13'),
  (2, 1042, 2000, '2027-01-02 03:45:13', 1001, 1038, 'traded', 1042, 100000, '2027-01-02 03:45:13'),
  (3, 1044, 5100, '2027-01-02 03:45:13', 1001, 1038, 'paid', 1042, 40000, '2027-01-02 03:45:13'),
  (4, 1044, 5100, '2027-01-02 03:45:13', 1001, 1041, 'cash', 0, -40000, '2027-01-02 03:45:13');
insert into "balance"(factoryId, owner, account, forBill, cents) values
  (1001, 1038, 'paid', 1042, 40000),
  (1001, 1038, 'traded', 1042, 100000),
  (1001, 1041, 'cash', 0, 60000);
insert into "client"(id, factoryId, flag, ver, createdDate, createdBy, updatedDate, name, code, level, phone, addressDetail, remark) values
  (1039, 1001, 1, 1, '2027-01-02 03:45:13', 1005, '2027-01-02 03:45:13', '云裳', null, null, null, null, null);
insert into "department"(id, factoryId, flag, ver, createdDate, createdBy, updatedDate, name, code, parentId) values
  (1003, 1001, 1, 1, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '总经办', null, null);
insert into "dict"(id, factoryId, flag, ver, createdDate, createdBy, updatedDate, typeId, codeName, codeValue, bizCode, parentCode, showOrder, namepy, props, providerId, vuzavadId) values
  (1007, 1001, 1, 1, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '613', '春季', '1007', null, null, 1, 'chunji', null, null, null),
  (1008, 1001, 1, 1, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '613', '夏季', '1008', null, null, 2, 'xiaji', null, null, null),
  (1009, 1001, 1, 1, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '613', '秋季', '1009', null, null, 3, 'qiuji', null, null, null),
  (1010, 1001, 1, 1, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '613', '冬季', '1010', null, null, 4, 'dongji', null, null, null),
  (1011, 1001, 1, 1, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '613', '四季', '1011', null, null, 5, 'siji', null, null, null),
  (1012, 1001, 1, 1, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '633', '件', '1012', null, null, 1, 'jian', null, null, null),
  (1013, 1001, 1, 1, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '633', '套', '1013', null, null, 2, 'tao', null, null, null),
  (1014, 1001, 1, 1, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '633', '条', '1014', null, null, 3, 'tiao', null, null, null),
  (1015, 1001, 1, 1, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '13003', '米', '1015', null, null, 1, 'mi', null, null, null),
  (1016, 1001, 1, 1, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '13003', '千克', '1016', null, null, 2, 'qianke', null, null, null),
  (1017, 1001, 1, 1, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '13003', '码', '1017', null, null, 3, 'ma', null, null, null),
  (1018, 1001, 1, 1, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '13004', '个', '1018', null, null, 1, 'ge', null, null, null),
  (1019, 1001, 1, 1, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '13004', '米', '1019', null, null, 2, 'mi', null, null, null),
  (1020, 1001, 1, 1, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '13004', '包', '1020', null, null, 3, 'bao', null, null, null),
  (1021, 1001, 1, 1, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '13005', '棉', '1021', null, null, 1, 'mian', null, null, null),
  (1022, 1001, 1, 1, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '13005', '涤纶', '1022', null, null, 2, 'dilun', null, null, null),
  (1023, 1001, 1, 1, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '13005', '羊毛', '1023', null, null, 3, 'yangmao', null, null, null),
  (1024, 1001, 1, 1, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '13005', '羊绒', '1024', null, null, 4, 'yangrong', null, null, null),
  (1025, 1001, 1, 1, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '13005', '腈纶', '1025', null, null, 5, 'jinglun', null, null, null),
  (1026, 1001, 1, 1, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '13005', '锦纶', '1026', null, null, 6, 'jinlun', null, null, null),
  (1027, 1001, 1, 1, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '13005', '氨纶', '1027', null, null, 7, 'anlun', null, null, null),
  (1028, 1001, 1, 1, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '13005', '粘胶', '1028', null, null, 8, 'zhanjiao', null, null, null),
  (1029, 1001, 1, 1, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '13005', '莫代尔', '1029', null, null, 9, 'modaier', null, null, null),
  (1030, 1001, 1, 1, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '13005', '亚麻', '1030', null, null, 10, 'yama', null, null, null),
  (1031, 1001, 1, 1, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '13005', '真丝', '1031', null, null, 11, 'zhensi', null, null, null),
  (1032, 1001, 1, 1, '2027-01-02 03:45:13', 1005, '2027-01-02 03:45:13', '601', '红', '1032', null, null, 1, 'hong', null, null, null),
  (1033, 1001, 1, 1, '2027-01-02 03:45:13', 1005, '2027-01-02 03:45:13', '605', 'M', '1033', null, null, 1, 'm', null, null, null),
  (1034, 1001, 1, 1, '2027-01-02 03:45:13', 1005, '2027-01-02 03:45:13', '605', 'L', '1034', null, null, 2, 'l', null, null, null),
  (1035, 1001, 1, 1, '2027-01-02 03:45:13', 1005, '2027-01-02 03:45:13', '13002', 'R-01', '1035', null, null, 1, 'r-01', null, null, null);
insert into "fabric"(id, factoryId, flag, ver, createdDate, createdBy, updatedDate, code, name, typeId, imgIds, remark) values
  (1040, 1001, 1, 1, '2027-01-02 03:45:13', 1005, '2027-01-02 03:45:13', 'MB1', '棉布', null, null, null);
insert into "fabricPurBill"(id, factoryId, flag, ver, createdDate, createdBy, updatedDate, billNo, billTime, providerId, partnerBillNo, buyerId, invId, purTime, remark, srcType, totalNum, totalSum) values
  (1042, 1001, 1, 2, '2027-01-02 03:45:13', 1005, '2027-01-02 03:45:13', 'MR2701020001', '2027-01-02 03:45:13', 1038, null, null, 1036, '2027-01-02', null, null, 500000, 100000);
insert into "fabricPurBill_details"(id, billId, fabricId, colorId, num, originalNum, originalNumUnitId, stockConversionRate, airGap, price, stockPrice, batchNo, remark, total) values
  (1043, 1042, 1040, 1035, 500000, null, null, null, null, 200000, null, null, null, 100000);
insert into "finAccount"(id, factoryId, flag, ver, createdDate, createdBy, updatedDate, typeId, name, bankName, acctNo, money) values
  (1041, 1001, 1, 1, '2027-01-02 03:45:13', 1005, '2027-01-02 03:45:13', 0, '现金', null, '1', 100000);
insert into "inventory"(id, factoryId, flag, ver, createdDate, createdBy, updatedDate, name, typeId, depId, remark) values
  (1036, 1001, 1, 1, '2027-01-02 03:45:13', 1005, '2027-01-02 03:45:13', '面料仓', 1, null, null),
  (1037, 1001, 1, 1, '2027-01-02 03:45:13', 1005, '2027-01-02 03:45:13', '成品仓', 4, null, null);
insert into "orderDemand"(id, factoryId, flag, ver, createdDate, createdBy, updatedDate, clientId, num, partnerOrderDate, partnerOrderDetailId, partnerSpuCode, partnerSpuName, partnerSpec1Name, partnerSpec2Name, localSpuId, localSpec1Id, localSpec2Id, planId) values
  (1049, 1001, 1, 2, '2027-01-02 03:45:13', 1005, '2027-01-02 03:45:13', 1039, 100000, null, null, null, null, null, null, 1046, 1032, 1033, 1050);
insert into "planStockIn"(id, factoryId, flag, ver, createdDate, createdBy, updatedDate, billNo, billTime, producePlanId, recorderId, rem, totalQualifiedNum, totalDefectNum, totalScrapNum) values
  (1056, 1001, 1, 1, '2027-01-02 03:45:13', 1005, '2027-01-02 03:45:13', 'SR2701020001', '2027-01-02 03:45:13', 1050, null, null, 40000, 0, 0),
  (1058, 1001, -1, 2, '2027-01-02 03:45:13', 1005, '2027-01-02 03:45:13', 'SR2701020002', '2027-01-02 03:45:13', 1050, null, null, 30000, 0, 0);
insert into "planStockIn_details"(id, billId, producePlanId, productId, spec1Id, spec2Id, invId, qualityFlag, num) values
  (1057, 1056, 1050, 1046, 1032, 1033, 1037, 1, 40000),
  (1059, 1058, 1050, 1046, 1032, 1033, 1037, 1, 30000);
insert into "producePlan"(id, factoryId, flag, ver, createdDate, createdBy, updatedDate, billNo, billTime, productId, clientId, plannedDeliveryDate, urgencyFlag, produceMethod, inputType, processesFlowId, processPrice, outCroppingBillNo, attachmentDocId, remark, plannedNum, fabricPurFlag, accessoriesPurFlag, fabricTakenFlag, accessoriesTakenFlag, accessoriesTakenStrategy, inputFabrics, sizeRates) values
  (1050, 1001, 1, 2, '2027-01-02 03:45:13', 1005, '2027-01-02 03:45:13', 'SC2701020001', '2027-01-02 03:45:13', 1046, 1039, '2027-02-01', null, 1, 1, null, 0, null, null, null, 150000, 0, 0, 0, 0, 0, null, null),
  (1053, 1001, -1, 2, '2027-01-02 03:45:13', 1005, '2027-01-02 03:45:13', 'SC2701020002', '2027-01-02 03:45:13', 1046, 1039, '2027-02-01', null, 1, 1, null, 0, null, null, null, 150000, 0, 0, 0, 0, 0, null, null);
insert into "producePlan_products"(id, billId, spec1Id, spec2Id, num) values
  (1051, 1050, 1032, 1033, 100000),
  (1052, 1050, 1032, 1034, 50000),
  (1054, 1053, 1032, 1033, 100000),
  (1055, 1053, 1032, 1034, 50000);
insert into "provider"(id, factoryId, flag, ver, createdDate, createdBy, updatedDate, name, code, level, typeId, phone, addressDetail, remark, bankCard, bankName) values
  (1038, 1001, 1, 1, '2027-01-02 03:45:13', 1005, '2027-01-02 03:45:13', '盛泽布行', null, null, 1, null, null, null, null, null);
insert into "providerPayBill"(id, factoryId, flag, ver, createdDate, createdBy, updatedDate, billNo, billTime, traderId, traderType, acctId, bankName, bankCard, remark, totalMoney, favorMoney) values
  (1044, 1001, 1, 1, '2027-01-02 03:45:13', 1005, '2027-01-02 03:45:13', 'FK2701020001', '2027-01-02 03:45:13', 1038, null, 1041, null, null, null, 40000, 0);
insert into "providerPayBill_details"(id, billId, relBillId, relBillVer, payMoney, favorMoney, relBillNo, origBillType, settlementMoney) values
  (1045, 1044, 1042, null, 40000, null, 'MR2701020001', 2000, 100000);
insert into "role"(id, factoryId, flag, ver, createdDate, createdBy, updatedDate, name, code, funcCodes, columnRights) values
  (1004, 1001, 1, 2, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '总经理', 'gm', '2000,2000-10,2000-10-10,2000-10-20,2000-10-30,2000-20,2000-20-10,2000-20-20,2000-20-30,2000-20-40,2000-20-50,2000-20-60,2000-20-70,2000-20-80,2000-20-90,2000-20-100,2000-20-110,2000-20-120,2010,2010-10,2010-10-10,2010-10-10-1,2010-10-10-2,2010-10-10-3,2010-10-20,2010-10-20-1,2010-10-20-2,2010-10-20-3,2010-10-25,2010-10-25-1,2010-10-25-2,2010-10-25-3,2010-10-30,2010-10-30-1,2010-10-30-2,2010-10-30-3,2010-10-40,2010-10-40-1,2010-10-40-2,2010-10-40-3,2010-10-50,2010-10-50-1,2010-10-50-2,2010-10-50-3,2010-10-50-4,2010-10-60,2010-10-60-1,2010-10-60-2,2010-10-60-3,2010-10-70,2010-10-70-1,2010-10-70-2,2010-10-70-3,2010-10-80,2010-10-80-1,2010-10-80-2,2010-10-80-3,2010-10-90,2010-10-90-1,2010-10-90-2,2010-10-90-3,2010-10-100,2010-10-100-1,2010-10-100-2,2010-10-100-3,2010-10-110,2010-10-110-1,2010-10-110-2,2010-10-110-3,2010-10-120,2010-10-120-1,2010-10-120-2,2010-10-120-3,2010-10-130,2010-10-130-1,2010-10-130-2,2010-10-130-3,2010-10-140,2010-10-140-1,2010-10-140-2,2010-10-140-3,2010-10-190,2010-10-190-1,2010-10-190-2,2010-10-190-3,2010-10-150,2010-10-150-1,2010-10-150-2,2010-10-150-3,2010-10-160,2010-10-160-1,2010-10-160-2,2010-10-160-3,2010-10-170,2010-10-170-1,2010-10-170-2,2010-10-170-3,2010-10-180,2010-10-180-1,2010-10-180-2,2010-10-180-3,2010-20,2010-20-10,2010-20-10-1,2010-20-10-2,2010-20-10-3,2010-20-20,2010-20-20-1,2010-20-20-2,2010-20-20-3,2010-20-30,2010-20-30-1,2010-20-30-2,2010-20-30-3,2010-30,2010-30-10,2010-30-10-1,2010-30-20,2010-30-20-1,2010-30-20-2,2010-30-20-3,2010-30-20-4,2010-30-20-5,2010-30-20-6,2010-30-30,2010-30-30-1,2010-30-30-2,2010-30-30-3,2010-30-40,2010-30-40-1,2010-30-40-2,2010-30-50,2010-30-50-1,2010-30-50-2,2010-30-50-3,2010-30-60,2010-30-60-1,2010-30-60-2,2010-30-60-3,2010-40,2010-40-10,2010-40-10-1,2010-40-10-2,2010-40-10-3,2010-40-10-4,2010-40-10-5,2010-40-20,2010-40-20-1,2010-40-20-2,2010-40-20-3,2010-40-20-4,2010-40-30,2010-40-30-1,2010-40-30-2,2010-40-30-3,2010-40-30-4,2010-50,2010-50-10,2010-50-10-1,2010-50-10-2,2010-50-10-3,2010-50-10-4,2010-50-10-5,2010-50-20,2010-50-20-1,2010-50-20-2,2010-50-20-3,2010-50-20-4,2010-50-30,2010-50-30-1,2010-50-30-2,2010-50-30-3,2010-40-50-4,2010-60,2010-60-10,2010-60-20,2010-70,2010-70-80,2010-70-80-1,2010-70-80-2,2010-70-80-3,2010-70-80-4,2010-70-30,2010-70-40,2010-70-40-1,2010-70-50,2010-70-50-1,2010-70-60,2010-70-60-1,2010-70-60-2,2010-70-60-3,2010-70-70,2010-70-70-1,2010-70-70-2,2010-70-70-3,2010-70-90,2010-70-90-1,2010-70-100,2010-70-100-1,2010-80,2010-80-10,2010-80-10-1,2010-80-10-2,2010-80-10-3,2010-80-20,2010-80-20-1,2010-80-20-2,2010-80-20-3,2010-80-30,2010-80-30-1,2010-80-30-2,2010-80-30-3,2010-80-40,2010-80-40-1,2010-80-40-2,2010-80-40-3,2010-90,2010-90-10,2010-90-10-1,2010-90-10-2,2010-90-20,2010-90-20-1,2010-90-20-2,2000-10-40,2000-10-40-10,2000-10-40-10-1,2000-10-40-10-2,2000-10-40-20,2000-10-40-20-1,2000-10-40-20-2,2000-10-50,2000-10-50-10,2000-10-50-10-1,2000-10-50-10-2,2000-10-50-20,2000-10-50-20-1,2000-10-50-20-2,2000-10-50-30,2010-100,2010-100-10,2010-100-10-1,2010-100-10-2,2010-110,2010-110-10,2010-110-10-1,2010-110-10-2,2010-110-10-3,2010-110-20,2010-110-20-1,2010-110-20-2,2010-110-20-3,2010-110-30,2010-110-40,2010-110-50,2010-120,2010-130,2010-130-20,2010-130-20-1,2010-130-30,2010-130-30-1,2010-140,2010-150,2013,2013-1,2013-2,2015,2015-1,2015-2,2015-10,2015-10-10,2015-20,2015-20-10,2015-30,2015-30-10,2015-30-20,2015-40,2015-40-10,2015-40-20,2015-50,2015-50-10,2020,2020-10,2020-10-10,2020-10-20,2020-10-30,2020-20,2020-20-10,2020-20-20,2020-20-30,2020-30,2020-30-10,2020-30-20,2020-30-30,2020-40,2020-40-10,2020-40-20,2020-40-30,2020-70,2020-80,2020-80-10,2020-80-20,2020-80-30', '{"costPrice":7}'),
  (1006, 1001, 1, 2, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '设计师', 'designer', '2010-10,2010,2010-10-50,2010-10-50-1,2010-10-50-2,2010-10-50-3,2010-10-50-4,2010-10-60,2010-10-60-1,2010-10-60-2,2010-10-60-3,2010-10-70,2010-10-70-1,2010-10-70-2,2010-10-70-3,2010-10-10,2010-10-10-1,2010-10-10-2,2010-10-10-3,2010-120,2010-20,2010-20-30', null);
insert into "staff"(id, factoryId, flag, ver, createdDate, createdBy, updatedDate, name, code, phone, staffType, depId, roleIds, processIds, bankCard, bankName, authPhone) values
  (1005, 1001, 1, 2, '2027-01-02 03:45:13', 0, '2027-01-02 03:45:13', '厂长', '001', '13800000001', 1, 1003, '1004', null, null, null, '13800000001');
insert into "style"(id, factoryId, flag, ver, createdDate, createdBy, updatedDate, code, name, imgIds, lineDraftImgIds, srcType, providerClientId, productionType, spec1Ids, spec2Ids, spec2GroupId, costSpec2Id, processesFlowId, classId, year, season, numUnitId, execStdId, securityCatId, salePrice, fabricIngredient, liningIngredient, fillerIngredient, designer, patternMaker, technologist, carTypesetter, paperMaker, sampleFlag, sampleCode, remark, overallAttrition, accessoriesOverallAttrition, accessoriesSplitSpecs, spec2FabricWeightMapping, processPrice, fabricConfigFlag, accessoriesConfigFlag) values
  (1046, 1001, 1, 1, '2027-01-02 03:45:13', 1005, '2027-01-02 03:45:13', 'CS1', '衬衫', null, null, null, null, null, '1032', '1033,1034', null, null, null, null, null, null, null, null, null, null, null, null, null, null, null, null, null, null, null, null, null, null, null, null, null, 0, 0, 0);
insert into "style_skus"(id, billId, spec1Id, spec2Id, barcode) values
  (1047, 1046, 1032, 1033, '2000000010472'),
  (1048, 1046, 1032, 1034, '2000000010489');
CREATE INDEX bill_time on bill(factoryId, billTime);
CREATE INDEX stock_move_bill on stock_move(billId);
CREATE TRIGGER stock_move_add after insert on stock_move begin insert into stock values(new.factoryId, new.matId, new.spec1, new.spec2, new.batchNo, new.holder, new.quality, new.matType, new.num) on conflict do update set num = num + excluded.num; end;
CREATE TRIGGER stock_move_update before update on stock_move begin select raise(abort, 'a ledger only grows'); end;
CREATE TRIGGER stock_move_delete before delete on stock_move begin select raise(abort, 'a ledger only grows'); end;
CREATE INDEX stock_move_time on stock_move(matId, time);
CREATE INDEX stock_holder on stock(holder, matType);
CREATE INDEX money_move_bill on money_move(billId);
CREATE TRIGGER money_move_add after insert on money_move begin insert into balance values(new.factoryId, new.owner, new.account, new.forBill, new.cents) on conflict do update set cents = cents + excluded.cents; end;
CREATE TRIGGER money_move_update before update on money_move begin select raise(abort, 'a ledger only grows'); end;
CREATE TRIGGER money_move_delete before delete on money_move begin select raise(abort, 'a ledger only grows'); end;
CREATE INDEX money_move_time on money_move(owner, time);
CREATE INDEX balance_bill on balance(forBill);
CREATE INDEX "client_find" on "client"(factoryId, name, phone, flag);
CREATE INDEX "department_find" on "department"(factoryId, name, parentId, flag);
CREATE INDEX "dict_find" on "dict"(factoryId, codeName, showOrder, providerId, vuzavadId, flag);
CREATE INDEX "dictGroup_find" on "dictGroup"(factoryId, groupName, flag);
CREATE INDEX "dictGroup_details_billId" on "dictGroup_details"(billId);
CREATE INDEX "dictGroup_details_codeValue" on "dictGroup_details"("codeValue");
CREATE INDEX "fabric_find" on "fabric"(factoryId, code, name, flag);
CREATE INDEX "fabric_details_billId" on "fabric_details"(billId);
CREATE INDEX "fabric_details_colorId" on "fabric_details"("colorId");
CREATE INDEX "fabricPurBill_find" on "fabricPurBill"(factoryId, billTime, billNo, providerId, partnerBillNo, buyerId, invId, purTime, remark, totalNum, totalSum, flag);
CREATE INDEX "fabricPurBill_details_billId" on "fabricPurBill_details"(billId);
CREATE INDEX "fabricPurBill_details_fabricId" on "fabricPurBill_details"("fabricId");
CREATE INDEX "finAccount_find" on "finAccount"(factoryId, name, acctNo, flag);
CREATE INDEX "inventory_find" on "inventory"(factoryId, name, depId, flag);
CREATE INDEX "orderDemand_find" on "orderDemand"(factoryId, partnerOrderDate, clientId, partnerOrderDetailId, partnerSpuCode, partnerSpuName, localSpuId, localSpec1Id, localSpec2Id, flag);
CREATE INDEX "parameter_find" on "parameter"(factoryId, flag);
CREATE INDEX "planStockIn_find" on "planStockIn"(factoryId, billTime, billNo, producePlanId, recorderId, rem, flag);
CREATE INDEX "planStockIn_producePlanId" on "planStockIn"("producePlanId");
CREATE INDEX "planStockIn_details_billId" on "planStockIn_details"(billId);
CREATE INDEX "planStockIn_details_producePlanId" on "planStockIn_details"("producePlanId");
CREATE INDEX "planStockIn_details_spec1Id" on "planStockIn_details"("spec1Id");
CREATE INDEX "planStockIn_details_spec2Id" on "planStockIn_details"("spec2Id");
CREATE INDEX "planStockIn_details_invId" on "planStockIn_details"("invId");
CREATE INDEX "printConfig_find" on "printConfig"(factoryId, clientDeviceNo, flag);
CREATE INDEX "process_find" on "process"(factoryId, name, flag);
CREATE INDEX "processFlow_find" on "processFlow"(factoryId, name, flag);
CREATE INDEX "processFlow_details_billId" on "processFlow_details"(billId);
CREATE INDEX "processFlow_details_processId" on "processFlow_details"("processId");
CREATE INDEX "processingFactory_find" on "processingFactory"(factoryId, name, needleTypes, phone, flag);
CREATE INDEX "producePlan_find" on "producePlan"(factoryId, billTime, billNo, productId, clientId, plannedDeliveryDate, processesFlowId, outCroppingBillNo, plannedNum, flag);
CREATE INDEX "producePlan_products_billId" on "producePlan_products"(billId);
CREATE INDEX "producePlan_products_spec1Id" on "producePlan_products"("spec1Id");
CREATE INDEX "producePlan_products_spec2Id" on "producePlan_products"("spec2Id");
CREATE INDEX "producePlan_processes_billId" on "producePlan_processes"(billId);
CREATE INDEX "provider_find" on "provider"(factoryId, name, phone, flag);
CREATE INDEX "providerPayBill_find" on "providerPayBill"(factoryId, billTime, billNo, traderId, acctId, remark, totalMoney, flag);
CREATE INDEX "providerPayBill_details_billId" on "providerPayBill_details"(billId);
CREATE INDEX "providerPayBill_details_relBillId" on "providerPayBill_details"("relBillId");
CREATE INDEX "role_find" on "role"(factoryId, name, flag);
CREATE INDEX "staff_find" on "staff"(factoryId, name, code, phone, depId, flag);
CREATE INDEX "style_find" on "style"(factoryId, code, name, providerClientId, spec2GroupId, costSpec2Id, processesFlowId, season, numUnitId, execStdId, securityCatId, designer, patternMaker, technologist, carTypesetter, paperMaker, flag);
CREATE INDEX "style_processes_billId" on "style_processes"(billId);
CREATE INDEX "style_processes_processId" on "style_processes"("processId");
CREATE INDEX "style_otherCosts_billId" on "style_otherCosts"(billId);
CREATE INDEX "style_otherCosts_costTypeId" on "style_otherCosts"("costTypeId");
CREATE INDEX "style_skus_billId" on "style_skus"(billId);
CREATE VIEW "trader" as  select id, factoryId, flag, name, 2 traderType, 20 + typeId traderSubType from provider union all select id, factoryId, flag, name, 3, 31 from processingFactory union all select id, factoryId, flag, name, 4, 41 from client;
