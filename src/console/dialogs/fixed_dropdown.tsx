import type { CSSProperties } from "react";
import { joinClasses } from "../../design/core/palette";
import { openDialog, type OpenDialog } from "./dialog_list";
import styles from "./fixed_dropdown.module.css";

export interface FixedDropdownEntry {
  text: string;
  onClickFn: () => void;
}

/**
 * Opens a menu at a place of the window, which is told as in CSS: "right: 20px; top: 60px". A press beside it or on an
 * entry closes it.
 */
export function openFixedDropdown(
  entries: FixedDropdownEntry[],
  position: string,
  selectedText?: string,
): OpenDialog {
  return openDialog(
    (dialog) => (
      <div className={styles.menu} style={readPosition(position)}>
        {entries.map(({ text, onClickFn }) => {
          const isSelected = selectedText !== undefined && text === selectedText;
          return (
            <button
              key={text}
              className={joinClasses(styles.entry, isSelected && styles.selected)}
              aria-current={isSelected || undefined}
              onClick={() => {
                dialog.close();
                onClickFn();
              }}
            >
              {text}
            </button>
          );
        })}
      </div>
    ),
    { name: "dropdown", isBare: true, hideBackdrop: true, closesOnBackdrop: true, "aria-label": "Menu" },
  );
}

function readPosition(text: string): CSSProperties {
  const sides = text.matchAll(/(top|right|bottom|left)\s*:\s*([\d.]+(?:px|%|rem)?)/g);
  return Object.fromEntries([...sides].map(([, side, offset]) => [side, offset]));
}
