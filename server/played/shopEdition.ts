/** A style as the shops know it: colours and sizes by their names. */
type ShopStyle = {code: string; name: string; colors: string[]; sizes: string[]; salePrice: number}

type AccountSet = {
  id: string
  name: string
  shops: {id: string; name: string}[]
  providers: {id: number; name: string; products: string[]}[]
  styles: ShopStyle[]
}

const sizes = ['S', 'M', 'L', 'XL']

/**
 * The shop edition that a factory can be linked to, as this server plays it: by customer number, the account sets with
 * their shops, suppliers and styles.
 */
const customers: Record<string, AccountSet[]> = {
  '10002468': [
    {
      id: 'A1',
      name: '四季青女装账套',
      shops: [
        {id: 'S1', name: '四季青门店'},
        {id: 'S2', name: '意法服饰城门店'},
      ],
      providers: [
        {id: 1, name: '南口制衣厂', products: ['SJ8801', 'SJ8802']},
        {id: 2, name: '佳禾绣花厂', products: ['SJ8803']},
      ],
      styles: [
        {code: 'SJ8801', name: '泡泡袖衬衫', colors: ['本白', '雾霾蓝'], sizes, salePrice: 129},
        {code: 'SJ8802', name: '高腰阔腿裤', colors: ['黑色', '藏青'], sizes, salePrice: 169},
        {code: 'SJ8803', name: '绣花牛仔外套', colors: ['浅蓝'], sizes, salePrice: 239},
      ],
    },
    {id: 'A2', name: '四季青男装账套', shops: [{id: 'S3', name: '男装专柜'}], providers: [], styles: []},
  ],
  '10009753': [
    {id: 'B1', name: '十三行批发账套', shops: [{id: 'S4', name: '新中国大厦档口'}], providers: [], styles: []},
  ],
}

export const accountSetsOf = (customerNo: string): AccountSet[] =>
  Object.hasOwn(customers, customerNo) ? (customers[customerNo] ?? []) : []
