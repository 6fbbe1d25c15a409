// @vitest-environment happy-dom
import {waitFor} from '@testing-library/react'
import {expect, test} from 'vitest'
import {BillType, MaterialType} from '@/core/enums'
import {useGlobalData} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {textOfPage, touch} from '../shell/openScreens'
import {openWeek, type ScreenName, walk} from '../shell/week'

test('whoever gets the first bundles is entered where they were scanned, with what he is to do', async () => {
  const week = await openWeek()
  const {books, id} = week
  // The bundle must be enabled and not yet given out, as the scan is what hands it to a worker and
  // turns its produceFlag from 0 to 1.
  const [bundle] = books.where('bundle', {flag: 1, produceFlag: 0})
  await walk(
    week,
    'CutSheetPackScanScreen',
    undefined,
    `条码=${bundle?.packageNo} > *分配给请选择人员 > 新增 > 姓名=小万 > 手机号=13800000011 > 保存`,
  )
  await waitFor(() => expect(textOfPage()).toMatch(/分配给 *小万/), {timeout: 3000})
  await touch('确认')
  await touch('确定') // some of its pieces are outside, by the bills
  await waitFor(() => expect(books.find('bundle', Number(bundle?.id)).produceFlag).toBe(1))
  const [worker] = books.where('staff', {name: '小万'})
  // The bundle must point to the new record itself; the name on the page alone would not prove
  // that.
  expect(books.find('bundle', Number(bundle?.id)).workerId).toBe(worker?.id)
  // The process of the scanned work has become the worker's own, though nobody typed it in.
  // processIds is text, hence the String around the number.
  expect(worker?.processIds).toBe(String(id('sewing')))
})

test.each<[screen: ScreenName, noun: string, params?: object]>([
  ['ProductionPlanEditScreen', '客户'],
  ['FabricPurchaseScreen', '供应商', {billType: BillType.FabricPurchaseOrder}],
  ['ProductPurInScreen', '供应商'],
])('who is lacking in %s is entered there as its %s', async (screen, noun, params = {}) => {
  const week = await openWeek()
  // The supplier's label carries a star and the customer's does not, so the path starts with
  // *供应商请选择 in one case and 客户请选择 in the other.
  const star = noun === '供应商' ? '*' : ''
  await walk(week, screen, () => params, `${star}${noun}请选择 > 新增 > ${noun}名称=小周 > 保存`)
  await waitFor(() => expect(textOfPage()).toMatch(new RegExp(`${noun} *小周`)), {timeout: 3000})
})

test('who enters a fabric may add its supplier, without the list of suppliers', async () => {
  const week = await openWeek()
  const rights = useGlobalData(PermissionSvc)
  // This replaces the whole list of rights, so adding fabrics is the single one left.
  rights.permissionIds = [permissionMap.workbench.basic.fabric.add.id]
  await walk(week, 'FabricDetailScreen', () => ({materialType: MaterialType.Fabric}), '*供应商请选择 > 新增')
  await waitFor(() => expect(textOfPage()).toContain('供应商名称'))
})
