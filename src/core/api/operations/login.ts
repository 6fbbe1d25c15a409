import {reads, unseen} from './reads'

/** Sign-in, session and the device record. */
export const loginOperations = {
  ...reads({
    checkSession: 'qz-fact-erp-checkSession',
  }),
  ...unseen({
    fetchVerifyCode: 'qz-fact-erp-sendCaptcha',
    loginByVerifyCode: 'qz-fact-erp-userCaptchaLogin',
    loginByPwd: 'qz-fact-erp-userPwdLogin',
    saveDeviceInfo: 'qz-fact-erp-device-info-save',
    savePwd: 'qz-fact-erp-user-setPassword',
    logout: 'qz-fact-erp-logout',
  }),
} as const
