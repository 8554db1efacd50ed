/** Enter walks through the fields of a form and sends it from the last one. */
export function focusNextFieldOnEnter(event: Pick<KeyboardEvent, "key" | "target" | "preventDefault">): void {
  if (event.key !== "Enter") return;
  const field = event.target as HTMLInputElement;
  const fields = Array.from(field.form?.elements ?? []) as HTMLElement[];
  const next = fields[fields.indexOf(field) + 1];
  if (!next) return;
  next.focus();
  event.preventDefault();
}
