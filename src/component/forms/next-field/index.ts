/**
 * Moves the focus to the next field of the screen; after the last one it stays. In a table that is the next one of the
 * column: forty quantities are typed in a row, and their prices filled in at once.
 */
export function focusNextField() {
  const fields = [...document.querySelectorAll<HTMLElement>('input, textarea')]
  const here = document.activeElement as HTMLElement
  const after = fields.slice(fields.indexOf(here) + 1)
  const name = here.getAttribute('aria-label')
  const isOfColumn = (field: HTMLElement) => !!name && field.getAttribute('aria-label') === name
  // Whether it can be seen is asked of no more of them than it takes: a long bill has hundreds.
  const next = after.find(field => isOfColumn(field) && isTypedInto(field)) ?? after.find(isTypedInto)
  next?.focus()
}

const isTypedInto = (field: HTMLElement) =>
  field.matches(':not([type=checkbox], [type=file], [readonly], [tabindex="-1"])') &&
  !field.closest('[inert], [aria-hidden=true]') &&
  field.getClientRects().length > 0
