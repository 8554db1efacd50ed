import { Combobox } from "@base-ui/react/combobox";
import { useId, useRef, useState, type ReactNode } from "react";
import { ComboboxPopup } from "../../design/core/combobox_popup";
import { joinClasses } from "../../design/core/join_classes";
import { FieldFrame } from "../../design/core/text_field";
import fieldStyles from "../../design/core/text_field.module.css";
import { DownArrow } from "../../design/icons/down_arrow";
import { useFieldCheck } from "./checked_form";
import styles from "./place_picker.module.css";

/** A country, or a region of one. */
export interface Place {
  name: string;
  /** Missing where somebody has typed a region that we don't know. */
  code?: string;
}

export interface PlaceFieldProps {
  label?: ReactNode;
  placeholder?: string;
  name?: string;
  errorMessage?: string;
  className?: string;
  testId?: string;
}

interface PlacePickerProps extends PlaceFieldProps {
  places: readonly Place[];
  /** The name of the chosen one. It may be one that isn't offered any more. */
  selected: string;
  onSelect: (place: Place) => void;
}

/** A field that is filled from its list alone, with the pointer or with arrow keys and Enter. */
export function PlacePicker({ places, selected, onSelect, errorMessage, ...props }: PlacePickerProps) {
  const { label, placeholder, name, className, testId } = props;
  const id = useId();
  const field = useRef<HTMLDivElement>(null);
  const [isOpen, setOpen] = useState(false);
  const { ref, error } = useFieldCheck(selected);
  return (
    <Combobox.Root
      items={places}
      filter={null}
      value={places.find((place) => place.name === selected) ?? null}
      onValueChange={(place) => place && onSelect(place)}
      itemToStringLabel={(place: Place) => place.name}
      // Letters that are typed change nothing.
      inputValue={selected}
      open={isOpen}
      onOpenChange={(open, { reason }) => setOpen(open && reason !== "input-change")}
    >
      <div ref={field} className={className}>
        <FieldFrame
          id={id}
          label={label}
          fullWidth
          error={error}
          helperText={error && errorMessage}
          endAdornment={<DownArrow size={16} className={styles.arrow} />}
        >
          <Combobox.Input
            ref={ref}
            id={id}
            name={name}
            required
            placeholder={placeholder}
            aria-label={label ? undefined : placeholder}
            autoComplete="off"
            inputMode="none"
            data-testid={testId}
            className={joinClasses(fieldStyles.input, styles.input)}
            onFocus={() => setOpen(true)}
          />
        </FieldFrame>
      </div>
      <ComboboxPopup anchor={field} className={styles.popup}>
        <Combobox.List>
          {(place: Place) => (
            <Combobox.Item key={place.code} value={place} className={styles.place}>
              {place.name}
            </Combobox.Item>
          )}
        </Combobox.List>
      </ComboboxPopup>
    </Combobox.Root>
  );
}
