// @vitest-environment happy-dom
import {expect, test, vi} from 'vitest'

test.each([
  {width: 375, rem: 1, sizeBase: 16, font14: 14, listHeightMd: 44, adaptiveBase: 17},
  {width: 414, rem: 1.104, sizeBase: 16, font14: 14, listHeightMd: 44, adaptiveBase: 17},
  {width: 690, rem: 1.84, sizeBase: 16, font14: 14, listHeightMd: 44, adaptiveBase: 17},
  {width: 768, rem: 1.5, sizeBase: 19, font14: 14, listHeightMd: 54, adaptiveBase: 19},
])('a window $width wide', async ({width, rem, listHeightMd, ...fonts}) => {
  vi.resetModules()
  vi.stubGlobal('visualViewport', Object.assign(new EventTarget(), {width, height: 800, scale: 1}))
  const {DefaultTheme, EStyleSheet, layoutMetrics, wFactor} = await import('@/component/basics/theme')
  expect(layoutMetrics.getUsedRemValue()).toBeCloseTo(rem)
  expect(wFactor).toBe(width / 375)
  expect(DefaultTheme.fonts).toMatchObject(fonts)
  expect(DefaultTheme.list.listHeightMd).toBe(listHeightMd)
  EStyleSheet.build({$rem: layoutMetrics.getUsedRemValue()})
  expect(EStyleSheet.create({bar: {height: '20rem'}}).bar.height).toBeCloseTo(20 * rem, 1)
})
