import {injectable} from 'tsyringe'
import {dbOperations} from '@/core/api/operations/db'
import {apiTable} from '@/core/api/table'

@injectable()
export class DbApi extends apiTable(dbOperations) {}
