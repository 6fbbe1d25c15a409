import {accessoriesOperations} from './accessories'
import {baseDataOperations} from './baseData'
import {clientOperations} from './client'
import {dbOperations} from './db'
import {dictOperations} from './dict'
import {dwxxOperations} from './dwxx'
import {fabricOperations} from './fabric'
import {finOperations} from './fin'
import {invOperations} from './inv'
import {loginOperations} from './login'
import {orderOperations} from './order'
import {printOperations} from './print'
import {processOperations} from './process'
import {produceOperations} from './produce'
import {productOperations} from './product'
import {recOperations} from './rec'
import {repairOperations} from './repair'
import {staffOperations} from './staff'
import {statisticOperations} from './statistic'
import {userOperations} from './user'

export {onlyReads} from './reads'

/** Every operation of the server, by table and method. Plain data: the server is typed by the same names. */
export const operations = {
  login: loginOperations,
  user: userOperations,
  baseData: baseDataOperations,
  produce: produceOperations,
  product: productOperations,
  process: processOperations,
  dwxx: dwxxOperations,
  staff: staffOperations,
  db: dbOperations,
  dict: dictOperations,
  order: orderOperations,
  client: clientOperations,
  fabric: fabricOperations,
  accessories: accessoriesOperations,
  inv: invOperations,
  fin: finOperations,
  rec: recOperations,
  statistic: statisticOperations,
  print: printOperations,
  repair: repairOperations,
} as const

type Tables = typeof operations

/** The name under which a request asks for an operation. */
export type ApiKey = {[T in keyof Tables]: Tables[T][keyof Tables[T]]}[keyof Tables]

export const apiKeys = [...new Set(Object.values(operations).flatMap(table => Object.values(table)))] as ApiKey[]
