import {envConfig} from '@/core/env'
import {installLogFunctions} from './globals'
import {logBridge} from './logBridge'

const nobody = {shopName: '', unitName: '', compName: '', shopId: '', unitId: '', compId: ''}

// Before anything else runs, so that every module may log.
logBridge.setup({...envConfig.logUploadConfig, product: 'HfnVuzavad'})
logBridge.setExtraInfo({userId: '', groupdId: '', extraUserInfo: JSON.stringify(nobody)})
installLogFunctions()
