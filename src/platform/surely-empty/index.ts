/** Whether `appStorage` holds nothing under the key. A browser knows at once. */
export function surelyEmpty(key: string) {
  try {
    return localStorage.getItem(key) === null
  } catch {
    return false // closed to this page: whoever loads the value hears why
  }
}
