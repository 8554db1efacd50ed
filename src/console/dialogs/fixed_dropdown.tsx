/*
 * Shows a list of entries as a small menu in a dialog without a backdrop, placed by the caller.
 * The dialog handed to the content is the same one the caller gets back, so a choice, the Escape
 * key and the caller all end one and the same menu. What an entry does is left to its callback;
 * the dialog itself closes without a value.
 */
import type { CSSProperties } from "react";
import { MenuItem } from "../../design/core/menu_item";
import { openDialog, type OpenDialog } from "../../design/dialogs/open_dialog";
import { useTrapFocus } from "../elements/use_trap_focus";
import styles from "./fixed_dropdown.module.css";

export interface FixedDropdownEntry {
  /**
   * Must be unique within a menu, as it is the React key and also what `selectedText` is compared
   * with.
   */
  text: string;
  onClickFn: () => void;
  isDangerAction?: boolean;
}

interface FixedDropdownProps {
  dialog: OpenDialog;
  entries: readonly FixedDropdownEntry[];
  position: Pick<CSSProperties, "top" | "right">;
  selectedText?: string;
}

function FixedDropdown({ dialog, entries, position, selectedText }: FixedDropdownProps) {
  const trap = useTrapFocus({
    autoFocus: true,
    moveFocusWithArrowKeys: true,
    onEscKeyPress: () => dialog.dismiss(),
  });
  return (
    // eslint-disable-next-line jsx-a11y/no-static-element-interactions -- its entries have the focus
    <div {...trap} className={styles.menu} style={position}>
      {entries.map(({ text, onClickFn, isDangerAction }) => (
        <MenuItem
          key={text}
          selected={selectedText !== undefined && text === selectedText}
          color={isDangerAction ? "error" : undefined}
          onClick={() => {
            // The menu is told to close before the entry acts, so an entry that opens a dialog of
            // its own doesn't open it over a menu that still waits.
            dialog.close();
            onClickFn();
          }}
        >
          {text}
        </MenuItem>
      ))}
    </div>
  );
}

/** Opens a menu at a place of the window. A press beside it or on an entry closes it. */
export function openFixedDropdownModal(
  entries: readonly FixedDropdownEntry[],
  position: FixedDropdownProps["position"],
  selectedText?: string,
): OpenDialog {
  return openDialog(
    (dialog) => (
      <FixedDropdown dialog={dialog} entries={entries} position={position} selectedText={selectedText} />
    ),
    {
      name: "dropdown",
      isBare: true,
      hideBackdrop: true,
      closesOnBackdrop: true,
      "aria-label": "Menu",
    },
  );
}
