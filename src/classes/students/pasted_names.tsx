import type { ClipboardEvent } from "react";
import { TextField } from "../../design/core/text_field";

/** For a field that takes one child: it would make one of all of them. */
export function listPasted(take: (list: string) => void) {
  return (event: ClipboardEvent) => {
    const text = event.clipboardData.getData("text/plain");
    if (!/[\r\n]/.test(text.trim())) return;
    event.preventDefault();
    take(text);
  };
}

interface PastedNamesProps {
  value: string;
  onChange: (names: string) => void;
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
    />
  );
}
