// @vitest-environment happy-dom
import {fireEvent, screen} from '@testing-library/react'
import {expect, test, vi} from 'vitest'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {CroppingRecordNumEditView, enterCount} from '@/cutting/cutting-record/countEdit'
import {openPhone, openScreens, press} from '../shell/openScreens'

const type = async (text: string) => fireEvent.change(await screen.findByLabelText('数量'), {target: {value: text}})

test('a count is saved on the server, or handed to whoever asked for it', async () => {
  const app = await openPhone()
  openScreens({})
  // Without a handler the count comes back as the answer of the promise, as the text that was
  // typed, and no request to change the bundle is sent.
  const answered = enterCount({id: 7, packageNo: '1-2'})
  await type('3')
  await press('确认')
  expect(await answered).toBe('3')
  const operation = 'qz-fact-erp-produce-cropping-record-changeDetailNum'
  expect(app.sent.filter(({apiKey}) => apiKey === operation)).toEqual([])

  // The server refuses first: the view has to stay open with neither handler called, so that the
  // same count can be confirmed again once the server accepts it.
  app.answers[operation] = {code: -1, msg: '包1-2已经分出去，数量不能再改'}
  const [saved, closed] = [vi.fn(), vi.fn()]
  openLayer(close => (
    <CroppingRecordNumEditView
      croppingRecordItem={{id: 7, num: 20, packageNo: '1-2'}}
      completionHandler={saved}
      onClose={() => {
        closed()
        close()
      }}
    />
  ))
  await type('19')
  await press('确认')
  await screen.findByText('包1-2已经分出去，数量不能再改')
  await press('确定')
  expect([saved, closed].map(told => told.mock.calls.length)).toEqual([0, 0])
  app.answers[operation] = {code: 0}
  await press('确认')
  // The closing may take longer than the second that waitFor allows by itself. By then the handler
  // has been given the typed text, and the id 7 has been sent as the text '7'.
  await vi.waitFor(() => expect(closed).toHaveBeenCalled(), 3000)
  expect(saved).toHaveBeenCalledWith('19')
  expect(app.sent.at(-1)).toMatchObject({apiKey: operation, id: '7', num: '19'})
})
