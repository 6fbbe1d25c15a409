import {appStorage} from '@/core/storage'

/** The server address typed in the login screen's hidden field, possibly empty. */
export const kServerInput = 'vuzavad-serverInput'
export const kLastLoginMobile = 'vuzavad-lastLoginMobile'
/** Whether the user last chose to sign in by code. */
export const kLoginMode = 'vuzavad-getLoginModeCacheKey'
export const kServiceIsRead = 'vuzavad-serviceIsRead'

/** What is kept under the key, or nothing. */
export const storedValue = <T>(key: string): Promise<T | undefined> => appStorage.load<T>({key}).catch(() => undefined)

/** Nobody waits for it: a login goes on with a full storage too. */
export function keep(key: string, data: unknown) {
  appStorage.save({key, data}).catch(error => qxlog(`save ${key}: ${error.message}`))
}
