/** Moves the focus to the next field of the screen; after the last one it stays. */
export function focusNextField() {
  const fields = [...document.querySelectorAll<HTMLElement>('input, textarea')]
  const here = fields.indexOf(document.activeElement as HTMLElement)
  // Whether it can be seen is asked of no more of them than it takes: a long bill has hundreds.
  fields
    .slice(here + 1)
    .find(isTypedInto)
    ?.focus()
}

const isTypedInto = (field: HTMLElement) =>
  field.matches(':not([type=checkbox], [type=file], [readonly], [tabindex="-1"])') &&
  !field.closest('[inert], [aria-hidden=true]') &&
  field.getClientRects().length > 0
