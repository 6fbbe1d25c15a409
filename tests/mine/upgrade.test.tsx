// @vitest-environment happy-dom
import {act, cleanup, fireEvent, render, screen, waitFor} from '@testing-library/react'
import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {AppFrame} from '@/appFrame'
import {topLayer} from '@/component/dialogs/overlay/layers'
import {clearGlobalData} from '@/core/inject'
import {UpgradeModal} from '@/mine/upgrade'
import {installer} from '@/platform/install'

vi.mock('@/platform/install', () => ({
  installer: {mayStore: vi.fn(), download: vi.fn(), isGenuine: vi.fn(), remove: vi.fn(), open: vi.fn()},
}))
const {mayStore, download, isGenuine, remove, open} = vi.mocked(installer)

const androidupgradeurl = 'https://files.example/factory.apk'

beforeEach(() => {
  vi.stubGlobal('qxlog', vi.fn())
  // The reset empties the very functions taken out above, so those references stay good. It has to
  // come before the defaults below, which it would otherwise wipe out.
  vi.resetAllMocks()
  open.mockResolvedValue()
  mayStore.mockResolvedValue(true)
  render(<AppFrame>{null}</AppFrame>)
})
afterEach(() => {
  clearGlobalData()
  cleanup()
})

const button = () => screen.findByRole('button', {name: '立即升级'})
/**
 * The bean is spread after the address, so a test can put an empty or a plain http one in its
 * place.
 */
const offer = (bean: object, onHidden?: () => void) =>
  act(() => UpgradeModal.show({androidupgradeurl, ...bean}, onHidden))

test('shows how much has come, and opens the installer once all of it is there', async () => {
  // The download is held open by hand, so progress can be looked at before the file is there.
  const {promise, resolve} = Promise.withResolvers<string>()
  download.mockReturnValue(promise)
  isGenuine.mockResolvedValue(true)
  offer({content: '', noticemethod: 1})
  expect(screen.getByText('当前已经有新版本，快来体验噢!')).toBeTruthy()
  fireEvent.click(await button())

  await waitFor(() => expect(download).toHaveBeenCalled())
  const [address, name, options] = download.mock.lastCall ?? []
  expect([address, name]).toEqual([androidupgradeurl, 'hfn-vuzavad.apk'])
  // 512 of 1024 bytes make 50%. The call comes from outside React, hence act.
  act(() => options?.onProgress(512, 1024))
  expect(screen.getByRole('progressbar').textContent).toBe('50%')
  expect(screen.queryByText('立即升级')).toBeNull()

  resolve('file:///update.apk')
  await screen.findByText('下载完成')
  await button()
  expect(open.mock.calls).toEqual([['file:///update.apk']])
})

// Each row lets a single thing go wrong. In the last the package would pass as genuine, so the
// address alone must stop it. A file is removed just in the first, where one was downloaded and
// then rejected.
test.each<[string, () => void, {address?: string; removed?: number}]>([
  ['made by somebody else', () => isGenuine.mockResolvedValue(false), {removed: 1}],
  ['broken off', () => download.mockRejectedValue(new Error('HTTP 500')), {}],
  ['not sent by https', () => isGenuine.mockResolvedValue(true), {address: 'http://files.example/factory.apk'}],
])('a package %s never reaches the installer', async (_, arrange, {address = androidupgradeurl, removed = 0}) => {
  download.mockResolvedValue('file:///update.apk')
  // This runs after the default above, so the row with the failed download can override it.
  arrange()
  offer({androidupgradeurl: address})
  fireEvent.click(await button())
  await screen.findByText('下载安装包失败，请重试')
  // The button comes back after the failure, so the user can try again.
  await button()
  expect([open.mock.calls.length, remove.mock.calls.length]).toEqual([0, removed])
  if (address !== androidupgradeurl) expect(download).not.toHaveBeenCalled()
})

test('a version without an address says so', async () => {
  offer({androidupgradeurl: ''})
  fireEvent.click(await button())
  await screen.findByText('获取下载链接失败')
})

test('a notice can be closed, which ends its download; a forced upgrade stays', async () => {
  const onHidden = vi.fn()
  // This promise never settles, so closing the notice cannot be mistaken for a download that came
  // to its end; the aborted signal is what shows it was stopped.
  download.mockReturnValue(new Promise(() => {}))
  offer({noticemethod: 1}, onHidden)
  fireEvent.click(await button())
  fireEvent.click(screen.getByRole('button', {name: '关闭'}))
  await waitFor(() => expect(onHidden).toHaveBeenCalledOnce())
  expect(download.mock.lastCall?.[2].signal.aborted).toBe(true)

  // The method may come as a number or as a string, and both must force the upgrade: no close
  // button, and Escape leaves the layer standing.
  for (const noticemethod of [2, '2']) {
    offer({noticemethod})
    await button()
    expect(screen.queryByRole('button', {name: '关闭'})).toBeNull()
    fireEvent.keyDown(window, {key: 'Escape'})
    expect(topLayer()).toBeDefined()
    act(UpgradeModal.dismiss)
    // The dialog must be gone before the next round, or its button would be found twice.
    await waitFor(() => expect(screen.queryByText('更新内容')).toBeNull())
  }
})

test('who lets nothing be stored is told what the update needs', async () => {
  mayStore.mockResolvedValue(false)
  offer({noticemethod: 2})
  fireEvent.click(await button())
  await screen.findByText('请开启存储权限')
  // Permission is asked for after the click and before the download, so a refusal costs no
  // traffic.
  expect(download).not.toHaveBeenCalled()
})
