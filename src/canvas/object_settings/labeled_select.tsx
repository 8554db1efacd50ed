/*
 * Puts a visible name above an option select and ties the two together for screen readers.
 */
import { useId } from "react";
import styles from "./object_settings.module.css";
import { OptionSelect, type OptionSelectProps } from "./option_select";

/**
 * The id and the ARIA names are set in here, so callers can't pass them and break the tie.
 */
interface LabeledSelectProps<Value> extends Omit<
  OptionSelectProps<Value>,
  "id" | "aria-label" | "aria-labelledby"
> {
  label: string;
}

/** A list to choose from, with its name above. */
export function LabeledSelect<Value extends string | number>({
  label,
  ...select
}: LabeledSelectProps<Value>) {
  // Unique for each instance, so several selects on a page don't share ids.
  const id = useId();
  return (
    <div className={styles.labeledSelect}>
      <div id={`${id}-label`} className={styles.label}>
        {label}
      </div>
      <OptionSelect {...select} id={`${id}-select`} aria-labelledby={`${id}-label ${id}-select`} />
    </div>
  );
}
