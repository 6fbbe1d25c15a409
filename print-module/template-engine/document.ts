import {_parseXml} from '../engine/xml'
import {numberUtil} from './numbers'

export type TemplateElement = {
  attributes: Record<string, string | undefined>
  text: string
  /** The children of that name, in their order. */
  all: (name: string) => TemplateElement[]
}

/** An element that has nothing but text was read as that text. */
function elementOf(parsed: any): TemplateElement {
  const {$: attributes = {}, _: text = '', ...children} = typeof parsed === 'string' ? {_: parsed} : parsed
  return {attributes, text, all: name => (children[name] ?? []).map(elementOf)}
}

/** The root element of every template. */
export async function readMain(xml: string): Promise<TemplateElement> {
  const wrong = '打印模板格式不正确'
  const {main} = await _parseXml(xml).catch(cause => {
    throw new Error(wrong, {cause})
  })
  if (main === undefined) throw new Error(wrong)
  return elementOf(main)
}

export const numberOf = (value: unknown, otherwise: number) => (numberUtil.isNumber(value) ? Number(value) : otherwise)
