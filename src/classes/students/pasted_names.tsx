import type { ClipboardEvent } from "react";
import { readNames } from "../../core/shared/name_list";
import { TextField } from "../../design/core/text_field";

/**
 * For a field that takes one child: it would make one of all of them. The list is read by itself, since beside names that
 * somebody has typed its columns would mean nothing.
 */
export function listPasted<Field extends Element>(take: (names: string, field: Field) => void) {
  return (event: ClipboardEvent<Field>) => {
    const text = event.clipboardData.getData("text/plain");
    if (!/[\r\n]/.test(text.trim())) return;
    event.preventDefault();
    take(readNames(text).join("\n"), event.currentTarget);
  };
}

interface PastedNamesProps {
  value: string;
  onChange: (names: string) => void;
}

/** Typed, so that it can be undone. */
function insertLines(names: string, { value, selectionStart }: HTMLTextAreaElement): void {
  const isWithinLine = /[^\n]$/.test(value.slice(0, selectionStart));
  document.execCommand("insertText", false, `${isWithinLine ? "\n" : ""}${names}\n`);
}

/** Room for a whole class at once. */
export function PastedNames({ value, onChange }: PastedNamesProps) {
  return (
    <TextField
      multiline
      rows={12}
      fullWidth
      autoFocus
      label="Enter or paste student names - one per line"
      value={value}
      onChange={({ target }) => onChange(target.value)}
      onPaste={listPasted(insertLines)}
    />
  );
}
