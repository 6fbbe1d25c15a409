/*
 * Checks what the user is told after a firmware upgrade, judged by the version read before it and
 * the one read after it. The dialogs are mocks that agree at once.
 */
import {expect, test, vi} from 'vitest'
import {alert, alertConfirm} from '@/component/dialogs/alert'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {offerFirmware} from '@/print/settings/firmware'

vi.mock('@/component/dialogs/alert')
vi.mock('@/component/dialogs/overlay/layers')
vi.stubGlobal('qxlog', () => {})

// Only a version that was read both times and is equal counts as unchanged; -1 means unread, so
// even two of them count as success.
test.each([
  ['V1.06', 'V1.07', '固件升级成功'],
  ['V1.06', '-1', '固件升级成功'], // it starts anew
  ['-1', '-1', '固件升级成功'],
  ['V1.06', 'V1.06', '固件没有变化，仍是V1.06'],
])('a printer that said %s before and says %s afterwards: %s', async (before, after, message) => {
  vi.mocked(alertConfirm).mockResolvedValue(true)
  vi.mocked(openLayer).mockResolvedValue(undefined)
  // Handed out in order of asking, the first before the upgrade and the second after it.
  const versions = [before, after]
  const svc = {connect: vi.fn(), upgradeFirmware: vi.fn(), firmwareVersion: async () => versions.shift()}
  await offerFirmware({svc, upgradeUrl: 'https://firmware.test/a', name: 'a'} as never)
  expect(vi.mocked(alert)).toHaveBeenLastCalledWith(expect.stringContaining(message))
})
