import {injectable} from 'tsyringe'
import {accessoriesOperations} from './operations/accessories'
import {baseDataOperations} from './operations/baseData'
import {clientOperations} from './operations/client'
import {dictOperations} from './operations/dict'
import {dwxxOperations} from './operations/dwxx'
import {fabricOperations} from './operations/fabric'
import {finOperations} from './operations/fin'
import {invOperations} from './operations/inv'
import {loginOperations} from './operations/login'
import {orderOperations} from './operations/order'
import {processOperations} from './operations/process'
import {produceOperations} from './operations/produce'
import {productOperations} from './operations/product'
import {recOperations} from './operations/rec'
import {repairOperations} from './operations/repair'
import {staffOperations} from './operations/staff'
import {statisticOperations} from './operations/statistic'
import {userOperations} from './operations/user'
import {apiTable} from './table'

/** Which lists of codes the server has. */
export type {CodeList} from '../../../server/ops/basedata/codeLists'
/** Records as the server answers them: `type Client = Answered<'client'>`. */
export type {Answered, FullAnswered} from '../../../server/store/kind'
export type {AnswerOf, ApiMethod, Either, RowFrom} from './table'

/** What the app asks at its start: without an answer the user would have to sign in anew. */
const atStart = {timeout: 8_000, repeatTimes: 2}

@injectable()
export class LoginApi extends apiTable(loginOperations, {checkSession: atStart}) {}

@injectable()
export class UserApi extends apiTable(userOperations, {
  getPermissionTree: {fixed: {includeSubs: true, terminalBits: '4'}},
  syncHFNData: {timeout: 60_000},
  loadUserPermissionIds: atStart,
  sysEnvironment: atStart,
}) {
  /** The push client's id reaches the server with the device record of the login. */
  uploadClientId(_client: {cid: string}) {}
}

@injectable()
export class BaseDataApi extends apiTable(baseDataOperations) {}

@injectable()
export class ProduceApi extends apiTable(produceOperations) {}

@injectable()
export class ProductApi extends apiTable(productOperations) {}

@injectable()
export class ProcessApi extends apiTable(processOperations) {}

@injectable()
export class DwxxApi extends apiTable(dwxxOperations) {}

@injectable()
export class StaffApi extends apiTable(staffOperations) {}

@injectable()
export class DictApi extends apiTable(dictOperations) {}

@injectable()
export class OrderApi extends apiTable(orderOperations) {}

@injectable()
export class ClientApi extends apiTable(clientOperations) {}

@injectable()
export class FabricApi extends apiTable(fabricOperations) {}

@injectable()
export class AccessoriesApi extends apiTable(accessoriesOperations) {}

@injectable()
export class InvApi extends apiTable(invOperations) {}

@injectable()
export class FinApi extends apiTable(finOperations, {getBillPdf: {method: 'get'}}) {}

@injectable()
export class RecApi extends apiTable(recOperations) {}

@injectable()
export class RepairApi extends apiTable(repairOperations) {}

@injectable()
export class StatisticApi extends apiTable(statisticOperations) {}

/** Operations whose answers have columns that a role may be kept from seeing. */
export const ProductListApi = productOperations.fetchProductList
export const ProductDetailApi = productOperations.productDetail
export const FabricDetailApi = fabricOperations.fabricDetail
export const AccessoriesDetailApi = accessoriesOperations.accessoriesDetail
