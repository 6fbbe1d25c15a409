/** Moves the focus to the next field of the screen; after the last one it stays. */
export function focusNextField() {
  const fields = [...document.querySelectorAll<HTMLElement>('input, textarea')].filter(isTypedInto)
  fields[fields.indexOf(document.activeElement as HTMLElement) + 1]?.focus()
}

const isTypedInto = (field: HTMLElement) =>
  field.matches(':not([type=checkbox], [type=file], [readonly], [tabindex="-1"])') &&
  !field.closest('[inert], [aria-hidden=true]') &&
  field.getClientRects().length > 0
