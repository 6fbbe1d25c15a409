/** On a table: there Enter leads down the column, for whoever types forty quantities in a row. */
export const entersDown = {testID: 'entersDown'}

/** Moves the focus to the next field of the screen; after the last one it stays. */
export function focusNextField() {
  const fields = [...document.querySelectorAll<HTMLElement>('input, textarea')]
  const here = document.activeElement as HTMLElement
  const after = fields.slice(fields.indexOf(here) + 1)
  const column = columnOf(here)
  // Whether it can be seen is asked of no more of them than it takes: a long bill has hundreds.
  const below = column && after.find(field => columnOf(field) === column && isTypedInto(field))
  const next = below || after.find(isTypedInto)
  next?.focus()
}

/** Without its unit, in which materials differ. */
const columnOf = (field: HTMLElement) =>
  field.closest(`[data-testid=${entersDown.testID}]`) && field.getAttribute('aria-label')?.split('/')[0]

const isTypedInto = (field: HTMLElement) =>
  field.matches(':not([type=checkbox], [type=file], [readonly], [tabindex="-1"])') &&
  !field.closest('[inert], [aria-hidden=true]') &&
  field.getClientRects().length > 0
