// @vitest-environment happy-dom
import {expect, test, vi} from 'vitest'

// The page follows the window up to 900, so 1440 gives a factor of 900 / 375 = 2.4. The rem grows
// as width / 375, for instance 414 / 375 = 1.104, but is 1.5 in both wide windows.
test.each([
  {width: 375, page: 375, rem: 1, sizeBase: 16, font14: 14, listHeightMd: 44, adaptiveBase: 17},
  {width: 414, page: 414, rem: 1.104, sizeBase: 16, font14: 14, listHeightMd: 44, adaptiveBase: 17},
  {width: 690, page: 690, rem: 1.84, sizeBase: 16, font14: 14, listHeightMd: 44, adaptiveBase: 17},
  {width: 1024, page: 1024, rem: 1.5, sizeBase: 19, font14: 14, listHeightMd: 54, adaptiveBase: 19},
  {width: 1440, page: 900, rem: 1.5, sizeBase: 19, font14: 14, listHeightMd: 54, adaptiveBase: 19},
])('a window $width wide', async ({width, page, rem, listHeightMd, ...fonts}) => {
  // wFactor is a constant of the module, so the module has to be loaded anew for each width, and
  // only after the window has been replaced.
  vi.resetModules()
  vi.stubGlobal('visualViewport', Object.assign(new EventTarget(), {width, height: 800, scale: 1}))
  const {DefaultTheme, EStyleSheet, layoutMetrics, wFactor} = await import('@/component/basics/theme')
  expect(layoutMetrics.getUsedRemValue()).toBeCloseTo(rem)
  expect(wFactor).toBe(page / 375)
  expect(DefaultTheme.fonts).toMatchObject(fonts)
  expect(DefaultTheme.list.listHeightMd).toBe(listHeightMd)
  EStyleSheet.build({$rem: layoutMetrics.getUsedRemValue()})
  // At 414 the 20rem become 20 × 1.104 = 22.08, give or take the rounding of the style sheet.
  expect(EStyleSheet.create({bar: {height: '20rem'}}).bar.height).toBeCloseTo(20 * rem, 1)
})
