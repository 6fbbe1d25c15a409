import {DOMParser, type Element, type Node, onErrorStopParsing} from '@xmldom/xmldom'

const parser = new DOMParser({
  locator: false,
  onError: onErrorStopParsing,
  normalizeLineEndings: text => text, // texts hold printer commands, whose lines end in CR LF
})

const isElement = (node: Node): node is Element => node.nodeType === node.ELEMENT_NODE
const isText = (node: Node) => node.nodeType === node.TEXT_NODE || node.nodeType === node.CDATA_SECTION_NODE

/** None where there is only white space between elements. */
function textOf(nodes: Node[]) {
  const text = nodes
    .filter(isText)
    .map(node => node.nodeValue)
    .join('')
  return text.trim() && text
}

function listsOf(children: Element[]) {
  const lists = new Map<string, unknown[]>()
  for (const child of children) {
    const list = lists.get(child.tagName) ?? []
    lists.set(child.tagName, list)
    list.push(read(child))
  }
  return Object.fromEntries(lists)
}

function read(element: Element) {
  const nodes = Array.from(element.childNodes)
  const text = textOf(nodes)
  const children = nodes.filter(isElement)
  const attributes = Array.from(element.attributes, ({name, value}) => [name, value])
  if (!children.length && !attributes.length) return text
  return {
    ...(attributes.length && {$: Object.fromEntries(attributes)}),
    ...(text && {_: text}),
    ...listsOf(children),
  }
}

/**
 * The root element under its name. An element has its attributes under `$`, its text under `_` and its children in lists
 * under their names; one that has text alone is that text.
 */
export async function _parseXml(xml: string): Promise<Record<string, any>> {
  const roots = Array.from(parser.parseFromString(xml.trimStart(), 'text/xml').childNodes).filter(isElement)
  return Object.fromEntries(roots.map(root => [root.tagName, read(root)]))
}
