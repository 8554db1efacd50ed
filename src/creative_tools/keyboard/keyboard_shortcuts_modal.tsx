import { Hotkeys } from "../../design/gestures/hotkeys";
import { appendToDOM } from "../../design/overlays/dom_overlay";
import { SettingsModal } from "../../canvas";
import type { EditorStore } from "../editor_store";
import { KeyboardShortcutsList } from "./keyboard_shortcuts_list";

export const HELP_KEYS = "cmd+/,ctrl+/";

/** Lists the keys until the same keys, Escape or a press beside it close the list, or the editor goes. */
export function showKeyboardShortcuts({ pages, closing }: EditorStore): void {
  const remove = appendToDOM(
    <KeyboardShortcutsModal
      isMultipagePost={pages.drawingState!.numPages > 1}
      removeModal={() => remove()}
    />,
  );
  closing.addEventListener("abort", remove);
}

interface Props {
  isMultipagePost: boolean;
  removeModal: () => void;
}

function KeyboardShortcutsModal({ isMultipagePost, removeModal }: Props) {
  return (
    <SettingsModal open title="Keyboard Shortcuts" onClose={removeModal}>
      <Hotkeys keyName={HELP_KEYS} preventDefault filter={() => true} onKeyDown={removeModal} />
      <KeyboardShortcutsList isMultipagePost={isMultipagePost} />
    </SettingsModal>
  );
}
