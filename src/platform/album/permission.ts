import {PermissionsAndroid, Platform, type Rationale} from 'react-native'

const android10 = 29

/** Since Android 10 an app may store its files and add to the album unasked; newer phones would refuse at once. */
export async function mayStore(why?: Rationale): Promise<boolean> {
  if (Platform.OS === 'ios' || Number(Platform.Version) >= android10) return true
  const answer = await PermissionsAndroid.request(PermissionsAndroid.PERMISSIONS.WRITE_EXTERNAL_STORAGE, why)
  return answer === PermissionsAndroid.RESULTS.GRANTED
}

export const mayAddToAlbum = () =>
  mayStore({title: '相册保存权限', message: '需要访问您的权限才能保存图片', buttonPositive: '确定'})
