/*
 * Canned server replies for the chooser demos. A table maps an apiKey to a function that turns
 * request parameters into data, mostly by searching and paging through a list of names. The hook
 * replaces the global fetch while its component is mounted, answers the keys in the table and
 * passes every other request on to the real fetch.
 */
import {useLayoutEffect} from 'react'

type Params = {pageNo?: number; pageSize?: number; searchToken?: string; codeNameLike?: string}
type Answer = (params: Params) => object

/** Pages through names as the server does. */
const paged =
  (names: string[], idKey = 'id', nameKey = 'name', more: Record<string, unknown> = {}): Answer =>
  ({pageNo = 1, pageSize = 0, searchToken = ''}) => {
    // Ids are given before the search, so a row keeps its id whatever is typed: 车缝 stays 4 among
    // the processes even as the only match. The extra fields are spread first, so they cannot
    // overwrite the id or the name.
    const found = names
      .map((name, i) => ({...more, [idKey]: i + 1, [nameKey]: name}))
      .filter(row => row[nameKey]?.toString().includes(searchToken))
    // Pages count from 1: page 2 of size 20 takes positions 20 to 39. A missing or zero pageSize
    // returns every match, and a page past the end is empty.
    const rows = pageSize ? found.slice((pageNo - 1) * pageSize, pageNo * pageSize) : found
    // total counts all matches, not just this page, so a list can tell whether more remain.
    return {rows, total: found.length}
  }

const towns = ['中山', '绍兴', '佛山', '虎门', '柯桥', '海宁', '石狮', '南通']
const firms = ['永盛纺织', '恒丰布业', '锦华针织', '德利棉业', '宏达面料行', '新纶化纤']
/**
 * Every town with every firm, 8 times 6 or 48 names, enough to fill several pages of 20.
 */
const suppliers = towns.flatMap(town => firms.map(firm => town + firm))

const factories = towns.flatMap(town => ['顺兴制衣厂', '华美服装加工厂', '金线头'].map(firm => town + firm))

const classes = [
  {
    code: 10,
    value: '上衣',
    items: [
      {
        code: 101,
        value: 'T恤',
        items: [
          {code: 1011, value: '短袖T恤'},
          {code: 1012, value: '长袖T恤'},
        ],
      },
      {code: 102, value: '衬衫'},
      {code: 103, value: '卫衣'},
    ],
  },
  {
    code: 20,
    value: '裤子',
    items: [
      {code: 201, value: '牛仔裤'},
      {code: 202, value: '休闲裤'},
      {code: 203, value: '短裤'},
    ],
  },
  {
    code: 30,
    value: '裙子',
    items: [
      {code: 301, value: '连衣裙'},
      {code: 302, value: '半身裙'},
    ],
  },
  {code: 40, value: '外套'},
]

/**
 * Functions rather than fixed data, because most replies depend on the page and search text. The
 * units use codeValue and codeName in place of id and name.
 */
const answers: Record<string, Answer> = {
  'qz-fact-erp-provider-list': paged(suppliers),
  'qz-fact-erp-product-process-factory-findWithVuzavad': paged(factories, 'id', 'name', {
    qzCaption: {needleTypes: '12G,14G'},
  }),
  'qz-fact-erp-staff-listByProcess': paged(['陈秀英', '李阿妹', '王建国']),
  'qz-fact-erp-processing-factory-save': () => ({val: 900}),
  'qz-fact-erp-produce-process-factory-appendRelation': () => ({}),
  'qz-fact-erp-inventory-list': paged(['面料一仓', '面料二仓', '东厂面料仓', '样布间']),
  'qz-fact-erp-produce-process-list': paged([
    '裁剪',
    '印花',
    '绣花',
    '车缝',
    '锁眼',
    '钉扣',
    '后整',
    '质检',
    '包装',
    '洗水',
    '烫台',
    '压褶',
  ]),
  'qz-fact-erp-dict-list': paged(['件', '套', '条', '打'], 'codeValue', 'codeName'),
  'qz-fact-erp-mat-std-class-tree': () => ({options: classes}),
}

/** A small factory that answers the choosers while the page is open, from before its parts ask. */
export function useFactoryAnswers() {
  // A layout effect runs before the passive effects of the same mount, so children that load in
  // useEffect already find the replacement in place.
  useLayoutEffect(() => {
    const realFetch = globalThis.fetch
    globalThis.fetch = async (address, options) => {
      // Only addresses ending in api.do have their body parsed, and it must be JSON text. For the
      // rest apiKey is undefined, no answer is found and the request goes through unchanged.
      const {apiKey, ...params} = String(address).endsWith('api.do') ? JSON.parse(String(options?.body)) : {}
      const answer = answers[apiKey]
      // Data is wrapped with code 0 in a real Response, so callers can read it just like one from
      // the network.
      return answer ? Response.json({code: 0, data: answer(params)}) : realFetch(address, options)
    }
    // Puts back the fetch saved at mount; without this the canned answers would outlive the page.
    return () => {
      globalThis.fetch = realFetch
    }
  }, [])
}
