import {PermissionsAndroid, Platform} from 'react-native'

const android10 = 29

/** Since Android 10 an app may add to the album unasked; asking would be refused at once on newer phones. */
export async function mayAddToAlbum(): Promise<boolean> {
  if (Number(Platform.Version) >= android10) return true
  const answer = await PermissionsAndroid.request(PermissionsAndroid.PERMISSIONS.WRITE_EXTERNAL_STORAGE, {
    title: '相册保存权限',
    message: '需要访问您的权限才能保存图片',
    buttonPositive: '确定',
  })
  return answer === PermissionsAndroid.RESULTS.GRANTED
}
