import { TextField } from "../../design/core/text_field";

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
