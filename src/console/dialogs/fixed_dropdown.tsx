import type { CSSProperties } from "react";
import { MenuItem } from "../../design/core/menu_item";
import { openDialog, type OpenDialog } from "./dialog_list";
import styles from "./fixed_dropdown.module.css";

export interface FixedDropdownEntry {
  text: string;
  onClickFn: () => void;
  isDangerAction?: boolean;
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
        {entries.map(({ text, onClickFn, isDangerAction }) => (
          <MenuItem
            key={text}
            selected={selectedText !== undefined && text === selectedText}
            color={isDangerAction ? "error" : undefined}
            onClick={() => {
              dialog.close();
              onClickFn();
            }}
          >
            {text}
          </MenuItem>
        ))}
      </div>
    ),
    { name: "dropdown", isBare: true, hideBackdrop: true, closesOnBackdrop: true, "aria-label": "Menu" },
  );
}

function readPosition(text: string): CSSProperties {
  const sides = text.matchAll(/(top|right|bottom|left)\s*:\s*([\d.]+(?:px|%|rem)?)/g);
  return Object.fromEntries([...sides].map(([, side, offset]) => [side, offset]));
}
