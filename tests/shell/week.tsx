import {cleanup, fireEvent, screen, waitFor} from '@testing-library/react'
import {vi} from 'vitest'
import {layers} from '@/component/dialogs/overlay/layers'
import {BizParamsStore} from '@/core/bizParamsStore'
import {useGlobalData} from '@/core/inject'
import {fetchScreens, type routes} from '@/routes'
import {busyWeek} from '../server/busyWeek'
import {openPhone, openScreens, textOfPage, touch} from './openScreens'

// Charts begin when they know how wide they are.
class Resized {
  constructor(private tell: (seen: {target: Element}[]) => void) {}
  observe(target: Element) {
    setTimeout(() => this.tell([{target}]))
  }
  unobserve() {}
  disconnect() {}
}
vi.stubGlobal('ResizeObserver', Resized)
Object.defineProperty(HTMLElement.prototype, 'offsetWidth', {value: 375})

export type Week = ReturnType<typeof busyWeek>
export type ScreenName = keyof typeof routes
/** What a screen is opened with, by the names that the week has for its records. */
export type Params = (id: Week['id'], books: Week['books']) => object

/** The owner's phone after that week. Nothing that is shown changes with the day of the test. */
export async function openWeek() {
  const phone = await openPhone(() => {
    vi.setSystemTime(new Date('2027-05-10T09:00:00+08:00'))
    const week = busyWeek()
    // A style's number and its name are two things.
    for (const [style, name] of Object.entries({T: '衫', U: '裤'})) week.books.change('style', week.id(style), {name})
    return week
  })
  await useGlobalData(BizParamsStore).ready()
  return phone
}

const screens = Object.fromEntries(Object.entries(await fetchScreens()).map(([name, screen]) => [name, screen()]))

/** Types into the newest field of that name. */
async function type(name: string, value: string) {
  const field = await waitFor(() => {
    const fields = [...document.querySelectorAll('input, textarea')]
    const found = fields.findLast(field => field.getAttribute('aria-label') === name)
    if (!found) throw new Error(`no field ${name} in: ${textOfPage()}`)
    return found
  })
  fireEvent.change(field, {target: {value}})
  if (name === ticketField) fireEvent.keyDown(field, {key: 'Enter'})
  fireEvent.blur(field)
}

/** What a scanner types into. */
const ticketField = '条码'

/**
 * Opens a screen in place of those before, and does there what `steps` say, such as "新增 > 数量=3 > 保存"; "#入库" is a tab,
 * and "条码=2-1" scans the ticket of that bundle.
 */
export async function walk(
  {id, books}: Pick<Week, 'id' | 'books'>,
  name: ScreenName,
  params: Params | undefined,
  steps: string,
) {
  layers.clear()
  cleanup()
  openScreens(screens).push(name, params?.(id, books))
  for (const step of steps.split(' > ').filter(Boolean)) {
    const [name = '', value] = step.split('=')
    if (name.startsWith('#'))
      fireEvent.click((await screen.findAllByRole('tab', {name: name.slice(1)})).at(-1) as Element)
    else if (name === ticketField) await type(name, `FP${books.where('bundle', {packageNo: value, flag: 1})[0]?.id}`)
    else await (value === undefined ? touch(name) : type(name, value))
  }
}
