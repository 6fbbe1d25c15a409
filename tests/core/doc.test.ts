/*
 * Sends uploads over real HTTP to two local servers: one plays the app's server and names the
 * address for pictures, the other takes the uploads and answers from a queue. The tests fill that
 * queue, upload through uploadFile or DocSvc, and then read what the second server recorded. Both
 * servers and the request configuration are shared, so the record and the configuration are reset
 * before each test.
 */
import {afterAll, beforeEach, expect, test, vi} from 'vitest'
import {DocSvc} from '@/core/doc/docSvc'
import {uploadFile} from '@/core/doc/upload'
import {request} from '@/core/request/client'
import {NetErrorType} from '@/core/request/errors'
import {startServer} from './docServer'

vi.mock('@/platform/image-resizer', () => ({
  /** As a phone that can read its own photos. */
  async resizeImage({uri}: {uri: string}) {
    // A uri containing "broken" plays a photo that can't be converted.
    if (uri.includes('broken')) throw new Error('no picture')
    return {file: {uri: 'data:image/jpeg,a%20jpeg', name: 'IMG_1.jpg', type: 'image/jpeg'}, size: 6}
  },
}))

let replies: {status?: number; text: string}[] = []
/** The app's server; it tells where pictures lie. */
const house = await startServer(() => ({text: `{"code":0,"data":{"doc_center_url":"${server.address}/"}}`}))
/**
 * Each request takes the next reply, and an empty queue answers 500. The reply of house names this
 * server although it is declared later; that works because the reply is built only when a request
 * comes in.
 */
const server = await startServer(() => replies.shift() ?? {status: 500, text: ''})
afterAll(() => Promise.all([house.stop(), server.stop()]))
beforeEach(() => {
  // Emptied in place, because the server keeps pushing into this same array.
  server.received.length = 0
  request.setRequestConfig({baseURL: `${house.address}/`, serverList: [`${house.address}/`]})
})

const picture = {uri: 'data:image/png,a%20picture', name: 'cloth.png', type: 'image/png'}
const paths = () => server.received.map(({path}) => path)

test('an upload goes from address to address until one takes it', async () => {
  const addresses = ['/a', '/b', '/c'].map(path => server.address + path)

  // The 503 moves the upload on to /b, whose answer ends it, so /c is never asked.
  replies = [{status: 503, text: ''}, {text: '{"code": 0}'}]
  expect(await uploadFile(addresses, picture)).toEqual({code: 0})
  expect(paths()).toEqual(['/a', '/b'])

  server.received.length = 0
  // With no replies left each try gets a 500. The two addresses are then taken in turn until four
  // requests have been made, and the error names the file.
  replies = []
  await expect(uploadFile(addresses.slice(0, 2), picture, {repeatTimes: 3})).rejects.toThrow('上传文件失败:cloth.png')
  expect(paths()).toEqual(['/a', '/b', '/a', '/b'])
})

test('a cancelled upload is not tried again, an unreachable server says what to do', async () => {
  const other = await startServer(() => ({text: ''}))
  const cancelled = uploadFile(other.address, picture, {
    repeatTimes: 2,
    // The abort comes from a timer, after the request has been handed over. Whether it has reached
    // the server by then is open, so the record below may hold none or one, but not a second try.
    cancelHandle: request => setTimeout(() => request.abort()),
  })
  await expect(cancelled).rejects.toMatchObject({type: NetErrorType.cancelled})
  await other.stop()
  expect(other.received.length).toBeLessThan(2)

  await expect(uploadFile('http://127.0.0.1:9/', picture)).rejects.toThrow('网络不可用，请检查网络后重试')
})

test('without an address or a file nothing is sent', async () => {
  await expect(uploadFile('', '/a.png')).rejects.toThrow('请设置url地址')
  // A bare scheme without a path counts as no file.
  await expect(uploadFile(server.address, 'file://')).rejects.toThrow('请设置文件路径')
})

test('a picture is sent as a form under its own name, and a refusal is an error with its message', async () => {
  const docSvc = new DocSvc()
  docSvc.setParam({baseURL: `${server.address}/`, sessionid: 's1'})
  // Empty values must not wipe the address and session set before; the upload below still goes to
  // this server with sessionid=s1.
  docSvc.setParam({baseURL: '', sessionid: undefined})

  const answer = '{"code":0,"data":{"id":"7","h120":["small"],"org":["large"]}}'
  replies = [{text: answer}]
  expect(await docSvc.uploadImage(picture)).toBe(answer)
  // The defaults only satisfy the type checker; with no request recorded the path check would
  // fail.
  const [{path, headers, body} = {path: '', headers: {}, body: ''}] = server.received
  expect(path).toContain('/v3/upload.do?sessionid=s1&')
  expect(headers['content-type']).toMatch(/^multipart\/form-data; ?boundary=/)
  expect(body).toContain('name="cloth.png"; filename="cloth.png"')
  expect(body).toContain('a picture')

  // The HTTP status is 200 here, so the refusal is recognised by the code in the body, and its msg
  // becomes the error.
  replies = [{text: '{"code":-1,"msg":"图片太大，请选小一点的图片"}'}]
  await expect(docSvc.uploadImage(picture)).rejects.toThrow('图片太大，请选小一点的图片')
  replies = [{text: '<html>'}]
  await expect(docSvc.uploadImage(picture)).rejects.toThrow('服务器的回答无法识别')

  // Megabytes that the server, or a proxy before it, won't take aren't sent twice.
  server.received.length = 0
  replies = [{status: 413, text: '<html>'}]
  await expect(docSvc.uploadImage(picture)).rejects.toThrow('文件过大')
  expect(server.received).toHaveLength(1)
})

test('outside the factory a new picture goes to the server that answers there', async () => {
  const inside = 'http://127.0.0.1:9/'
  // Nothing is expected to answer on the inside address, so the upload has to find house in the
  // list, ask it where pictures lie and send the file there. Afterwards baseURLDoc points to that
  // place too.
  request.setRequestConfig({baseURL: inside, serverList: [inside, `${house.address}/`]})
  const docSvc = new DocSvc()
  docSvc.setParam({baseURL: inside})
  replies = [{text: '{"code":0}'}]
  await docSvc.uploadImage(picture)
  expect([server.received.length, docSvc.baseURLDoc]).toEqual([1, `${server.address}/readFile.do`])
})

test('a photo of a kind that only its phone can read is sent as JPEG', async () => {
  const docSvc = new DocSvc()
  docSvc.setParam({baseURL: `${server.address}/`})
  replies = [{text: '{"code":0}'}, {text: '{"code":0}'}]
  await docSvc.uploadImage({uri: 'data:image/heic,a%20photo', name: 'IMG_1.HEIC', type: 'image/heic'})
  // The resizer throws for this one, and the photo then goes out as it was, under its own name.
  await docSvc.uploadImage({uri: 'data:image/heic,broken', name: 'IMG_2.HEIC'})
  // The s flag lets the dot run across line breaks, from the file name in the part's header to its
  // content. The two groups become one pair per request.
  expect(server.received.map(({body}) => /filename="(.*)".*(a jpeg|broken)/s.exec(body)?.slice(1))).toEqual([
    ['IMG_1.jpg', 'a jpeg'],
    ['IMG_2.HEIC', 'broken'],
  ])
})

test('file ids keep to their pictures when one of them has no address', () => {
  const docSvc = new DocSvc()
  const pictures = [{h120: ['a'], org: ['A']}, {h120: ['b']}, {h120: ['c'], org: ['C']}]
  // Ids and pictures pair up by position. The second picture has no org and drops out together
  // with id 2, so the third keeps id 3 instead of moving up.
  expect(docSvc.getImageUrlsBy({imgIds: '1,2,3', qzDocCaptions: {imgIds: pictures}})).toEqual([
    {uri: 'a', org: 'A', fileid: '1'},
    {uri: 'c', org: 'C', fileid: '3'},
  ])
  // The last argument picks the size used as uri, and without ids there is no fileid.
  expect(docSvc.getImageUrlsByArr(pictures.slice(0, 1), '', 'org')).toEqual([{uri: 'A', org: 'A'}])
  expect(docSvc.getImageUrlsBy({imgIds: '1'})).toEqual([])
})
