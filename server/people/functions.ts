import {permissionMap} from '@/core/permissionMap'
import type {Right} from '../request/operation'

export type FunctionNode = {code: string; value: string; parentId: string; childItems: FunctionNode[]}

type Entry = Right & {name: string}

const nodes = (entries: object, parentId = ''): FunctionNode[] =>
  Object.values(entries)
    .filter((entry): entry is Entry => typeof entry === 'object')
    .map(entry => ({code: entry.id, value: entry.name, parentId, childItems: nodes(entry, entry.id)}))

const withBelow = (node: FunctionNode): FunctionNode[] => [node, ...node.childItems.flatMap(withBelow)]

/** What roles can be granted, as the app itself names it. */
export const functionTree = nodes(permissionMap)

const byCode = new Map(functionTree.flatMap(withBelow).map(node => [node.code, node]))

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
