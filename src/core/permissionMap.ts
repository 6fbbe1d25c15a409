type Item<Below = object> = {
  number: number | string
  name: string
  below?: Below
  /** The id of an older function of which it was a part: whoever has that gets it, too, and what has its place below. */
  splitOff?: string
}

/** `number` follows the parent's id; a whole id stands where a function has moved and kept the id it had. */
const item = <Below extends Record<string, Item>>(
  number: number | string,
  name: string,
  below?: Below,
  splitOff?: string,
): Item<Below> => ({
  number,
  name,
  below,
  splitOff,
})

const add = item(1, '新增')
const update = item(2, '修改')

/** For records. */
const editable = {add, update, disabled: item(3, '停/启用')}
const switchable = {add, update, disable: item(3, '停/启用')}
/** For bills. */
const bill = {add, update, invaild: item(3, '作废')}
const purchaseBill = {...bill, end: item(4, '终结')}
const fixedBill = {add, invaild: item(2, '作废')}

const tree = {
  homePage: item(2000, '首页', {
    stock: item(10, '库存', {
      fabric: item(10, '面料库存'),
      accessories: item(20, '辅料库存'),
      clothing: item(30, '成衣库存'),
    }),
    produce: item(20, '生产计划', {
      finish: item(10, '结束'),
      purin: item(20, '入库'),
      back: item(30, '退料'),
      take: item(40, '领料'),
      print: item(50, '计划单'),
      printcard: item(60, '分发卡'),
      edit: item(70, '编辑'),
      transmit: item(80, '转单'),
      fabricPuchase: item(90, '采面料'),
      accessoriesPurchase: item(100, '采辅料'),
      printBarCode: item(110, '水洗唛'),
      replenish: item(120, '补单'),
    }),
  }),
  workbench: item(2010, '工作台', {
    basic: item(10, '基础', {
      colorManger: item(10, '颜色管理', editable),
      sizeManger: item(20, '尺码管理', editable),
      sizeGroup: item(25, '尺码组管理', editable),
      colorCard: item(30, '色卡管理', editable),
      specialprocess: item(40, '特殊工艺', editable),
      matCode: item(50, '款号管理', {...editable, printBarCode: item(4, '打印条码')}),
      fabric: item(60, '面料管理', editable),
      accessories: item(70, '辅料管理', editable),
      unit: item(80, '成衣单位', editable),
      category: item(90, '类别管理', editable),
      executiveStandard: item(100, '执行标准', editable),
      safeClass: item(110, '安全类别', editable),
      fabricUnit: item(120, '面料单位', editable),
      accessoriesUnit: item(130, '辅料单位', editable),
      accessoriesSpec: item(140, '辅料规格', editable),
      accessoriesColor: item(190, '辅料颜色', editable),
      fabricSpec: item(150, '面料成分', editable),
      fabricClass: item(160, '面料类别', editable),
      accessoriesClass: item(170, '辅料类别', editable),
      pinType: item(180, '针型管理', editable),
    }),
    provider: item(20, '厂商', {
      supplier: item(10, '供应商管理', switchable),
      processingFactor: item(20, '加工厂管理', switchable),
      client: item(30, '客户管理', switchable),
    }),
    order: item(30, '订单', {
      shoporder: item(10, '款式订单', {
        transformPlan: item(1, '转生产计划'),
      }),
      productorder: item(20, '生产下单', {
        add,
        update,
        useable: item(3, '生效'),
        unuseable: item(4, '反生效'),
        invaild: item(5, '作废'),
        end: item(6, '终结'),
      }),
      pickingout: item(30, '领料记录', bill),
      wattingForPurin: item(40, '生产待入库', {
        add: item(1, '入库'),
        invaild: item(2, '作废'),
      }),
      productPurIn: item(50, '成衣采购', bill),
      saleOrder: item(60, '客户订单', bill),
    }),
    fabrics: item(40, '面料', {
      purchaseOrder: item(10, '面料采购订货', {...purchaseBill, purin: item(5, '入库')}),
      purchaseSaleOrder: item(20, '面料采购入库', purchaseBill),
      purchaseByOrder: item(30, '面料按订货入库', purchaseBill),
    }),
    accessorieser: item(50, '辅料', {
      purchaseOrder: item(10, '辅料采购订货', {...purchaseBill, purin: item(5, '入库')}),
      purchaseSaleOrder: item(20, '辅料采购入库', purchaseBill),
      purchaseByOrder: item(30, '辅料按订货入库', {...bill, end: item('2010-40-50-4', '终结')}),
    }),
    cuttingBedOrder: item(60, '裁床单', {
      add: item(10, '新增裁床'),
      invaild: item(20, '作废裁床'),
    }),
    fin: item(70, '财务', {
      finBill: item(80, '付款', {
        pay: item(1, '直接付款'),
        balance: item(2, '结算'),
        adjust: item(3, '调整账款'),
        invalidAdjust: item(4, '作废调整账款'),
      }),
      checkBill: item(30, '对账单'),
      recBill: item(40, '应收单', {
        add: item(1, '结算'),
      }),
      recPayBill: item(50, '收款单', {
        invalid: item(1, '作废'),
      }),
      balanceAccount: item(60, '结算账户', {
        add,
        update,
        invaild: item(3, '停启/用'),
      }),
      prepayment: item(70, '预付款', bill),
      matProcessPrice: item(90, '计件工价', {
        add: item(1, '设置工价'),
      }),
      workerSalary: item(100, '工资汇总', {
        detail: item(1, '工资明细'),
      }),
    }),
    process: item(80, '工序', {
      processManage: item(10, '工序管理', switchable),
      processFlow: item(20, '工序流程', switchable),
      processOutSource: item(30, '委外加工', {...fixedBill, edit: item(3, '修改')}),
      processOutSourcePurin: item(40, '委外接收', {...fixedBill, edit: item(3, '修改')}),
    }),
    inv: item(90, '库存', {
      moveout: item(10, '调拨单', fixedBill),
      invAdjust: item(20, '库存调整', fixedBill),
      invInOut: item('2000-10-40', '出入库', {
        out: item(10, '出库', fixedBill),
        in: item(20, '入库', fixedBill),
      }),
      repair: item('2000-10-50', '返修', {
        out: item(10, '返修出库', fixedBill),
        in: item(20, '返修入库', fixedBill),
        statistics: item(30, '统计'),
      }),
    }),
    deliver: item(100, '发货', {
      deliver: item(10, '发货', {
        deliver: item(1, '发货'),
        invalid: item(2, '作废'),
      }),
    }),
    selfProduce: item(110, '自产', {
      cutSheet: item(10, '裁床', {
        add,
        invalid: item(2, '作废'),
        print: item(3, '打印菲票'),
      }),
      pack: item(20, '跟包', {
        print: item(1, '打印菲票'),
        edit: item(2, '更改数量'),
        transfer: item(3, '转包'),
      }),
      packScan: item(30, '扫码分包'),
      packReturn: item(40, '扫码交包'),
      packTracking: item(50, '加工轨迹'),
    }),
    goods: item(120, '商品'),
    production: item(130, '生产', {
      batchPurIn: item(20, '批量入库', {
        add,
      }),
      scanPurIn: item(30, '扫码接收', {
        add,
      }),
    }),
    purchase: item(140, '采购'),
    sale: item(150, '销售'),
  }),
  dashboard: item(2013, '看板', {
    progress: item(1, '进度'),
    Attrition: item(2, '损耗'),
  }),
  statistics: item(2015, '统计', {
    statistics: item(1, '统计'),
    vuzavadStatistics: item(2, '加工厂统计'),
    productSum: item(10, '生产概况', {
      productRank: item(10, '款式生产排名'),
    }),
    processOut: item(20, '工序外发', {
      vuzavadOut: item(10, '加工厂外发情况'),
    }),
    fabricSum: item(30, '面料总况', {
      fabrictRank: item(10, '面料采购排名'),
      fabrictDetail: item(20, '用料详情'),
    }),
    accessoriesSum: item(40, '辅料总况', {
      accessoriesRank: item(10, '辅料采购排名'),
      accessoriesDetail: item(20, '用料详情'),
    }),
    planSum: item(50, '款式汇总', {
      planSumDetail: item(10, '详情'),
    }),
  }),
  mine: item(2020, '我的', {
    storehouse: item(10, '仓库设置', {
      add: item(10, '新增仓库'),
      update: item(20, '修改仓库'),
      disable: item(30, '启用仓库'),
    }),
    department: item(20, '部门设置', {
      add: item(10, '新增部门'),
      update: item(20, '修改部门'),
      disable: item(30, '停/启用'),
    }),
    roleManger: item(30, '岗位设置', {
      add: item(10, '新增岗位'),
      update: item(20, '修改岗位'),
      disable: item(30, '停/启用'),
    }),
    staffManger: item(40, '员工设置', {
      add: item(10, '新增员工'),
      update: item(20, '修改员工'),
      disable: item(30, '停/启用'),
    }),
    paramSetting: item(70, '功能设置'),
    worker: item(80, '工人管理', {
      add: item(10, '新增员工'),
      update: item(20, '修改员工'),
      disable: item(30, '停/启用'),
    }),
  }),
}

type Entry<I> = {id: string; name: string; splitOff?: string} & (I extends Item<infer Below>
  ? {[K in keyof Below]: Entry<Below[K]>}
  : unknown)

function entries<Below extends object>(below: Below, parentId = ''): {[K in keyof Below]: Entry<Below[K]>} {
  const made = Object.entries(below as Record<string, Item>).map(([key, {number, name, below = {}, splitOff}]) => {
    const id = typeof number === 'string' || !parentId ? String(number) : `${parentId}-${number}`
    return [key, {id, name, ...(splitOff && {splitOff}), ...entries(below, id)}]
  })
  return Object.fromEntries(made)
}

/** Every function that a role may be granted. The ids are the codes that the server keeps for a role. */
export const permissionMap = entries(tree)
