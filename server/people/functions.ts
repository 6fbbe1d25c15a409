import {permissionMap} from '@/core/permissionMap'
import type {Right} from '../request/operation'

export type FunctionNode = {
  code: string
  value: string
  parentId: string
  /** The older one of which it was a part. */
  splitOff?: string
  childItems: FunctionNode[]
}

type Entry = Right & {name: string; splitOff?: string}

/** What stands below one that was split off was split off what has its place below the old one. */
const nodes = (entries: object, parentId = '', parentWas = ''): FunctionNode[] =>
  Object.values(entries)
    .filter((entry): entry is Entry => typeof entry === 'object')
    .map(({id, name, splitOff = parentWas && parentWas + id.slice(parentId.length), ...below}) => ({
      ...{code: id, value: name, parentId, splitOff},
      childItems: nodes(below, id, splitOff),
    }))

const withBelow = (node: FunctionNode): FunctionNode[] => [node, ...node.childItems.flatMap(withBelow)]

/** What roles can be granted, as the app itself names it. */
export const functionTree = nodes(permissionMap)

export const functionsOf = (entries: object) => nodes(entries).flatMap(withBelow)
export const allFunctions = functionsOf(permissionMap)

const byCode = new Map(allFunctions.map(node => [node.code, node]))

export const allFunctionCodes = [...byCode.keys()]

/** Columns that no function lets anybody see: a role is granted them one by one. */
export const sensitive = {costPrice: {id: 'costPrice', name: '成本价'}} satisfies Record<string, Right & {name: string}>

export const isFunctionCode = (code: string) => byCode.has(code)

function above(code: string): string[] {
  const parentId = byCode.get(code)?.parentId
  return parentId ? [parentId, ...above(parentId)] : []
}

/**
 * The codes for a role: `whole` functions with all that is below them, `alone` without. Both with what is above them,
 * but a card of the workbench isn't above what it shows: name it too.
 */
export function codesOf(whole: Right[], alone: Right[] = []): string {
  const below = whole.flatMap(({id}) => withBelow(byCode.get(id) as FunctionNode)).map(node => node.code)
  const codes = [...below, ...alone.map(({id}) => id)]
  return [...new Set(codes.flatMap(code => [...above(code), code]))].join(',')
}
