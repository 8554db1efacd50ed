/*
 * Loads the themes from the service and offers them as a group of radio buttons on coloured tiles.
 * The picker keeps no selection of its own: a press goes to `onSelect`, and the mark moves when
 * the parent passes another `selected`.
 */
import { useId } from "react";
import { get } from "../../core/api/request";
import type { RecordList } from "../../core/records/account";
import type { ThemeRecord } from "../../core/records/class_info";
import { useLoaded } from "../../core/store/use_loaded";
import { Show } from "./show";
import styles from "./theme_picker.module.css";

interface ThemePickerProps {
  selected?: Partial<ThemeRecord>;
  /** Also for the one that is selected already. */
  onSelect: (theme: ThemeRecord) => void;
}

/** A theme by its colour and name. */
export function ThemeName({ theme }: { theme?: Partial<ThemeRecord> }) {
  return (
    <span className={styles.name} style={{ color: theme?.color }}>
      <span className={styles.swatch} style={{ background: theme?.color }} />
      {theme?.name}
    </span>
  );
}

/** The colours from which a class, a family or an author takes theirs. */
export function ThemePicker({ selected, onSelect }: ThemePickerProps) {
  // Radio buttons with the same name exclude one another, so two pickers on a page need different
  // names.
  const group = useId();
  const themes = useLoaded(() => get<RecordList<ThemeRecord>>("/api/app/themes"));
  // The inputs listen for clicks because React sends no change event for a radio button that is
  // checked already. `readOnly` keeps React from warning about `checked` without `onChange`.
  return (
    <Show loaded={themes}>
      {({ objects }) => (
        <div role="radiogroup" aria-label="Choose Theme" className={styles.picker}>
          {objects.map((theme) => (
            <label key={theme.theme_id} className={styles.theme} style={{ background: theme.color }}>
              <input
                type="radio"
                name={group}
                aria-label={theme.name}
                checked={theme.theme_id === selected?.theme_id}
                onClick={() => onSelect(theme)}
                readOnly
              />
            </label>
          ))}
        </div>
      )}
    </Show>
  );
}
