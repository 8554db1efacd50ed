/*
 * Opens the shortcut list as a dialog over the editor and waits until it is closed.
 */
import type { Flags } from "../../core/flags/flags";
import { Hotkeys } from "../../design/gestures/hotkeys";
import { SettingsModal } from "../../canvas";
import type { EditorStore } from "../editor_store";
import { openDialog } from "../screen/open_dialog";
import { KeyboardShortcutsList } from "./keyboard_shortcuts_list";

/**
 * Shared by the binding that opens the list and the one inside it that closes it, so the two can't
 * drift apart.
 */
export const HELP_KEYS = "cmd+/,ctrl+/";

/** Lists the keys until the same keys, Escape or a press beside it close the list, or the editor goes. */
export async function showKeyboardShortcuts(editor: EditorStore): Promise<void> {
  // Read once on opening, so the list keeps its rows while it is open. The drawing state must
  // exist by now.
  const isMultipagePost = editor.pages.drawingState!.numPages > 1;
  await openDialog(editor, (close) => (
    <KeyboardShortcutsModal
      flags={editor.flags}
      isMultipagePost={isMultipagePost}
      removeModal={() => close()}
    />
  ));
}

interface Props {
  flags: Flags;
  isMultipagePost: boolean;
  removeModal: () => void;
}

function KeyboardShortcutsModal({ flags, isMultipagePost, removeModal }: Props) {
  return (
    <SettingsModal open title="Keyboard Shortcuts" onClose={removeModal}>
      <Hotkeys keyName={HELP_KEYS} preventDefault filter={() => true} onKeyDown={removeModal} />
      <KeyboardShortcutsList flags={flags} isMultipagePost={isMultipagePost} />
    </SettingsModal>
  );
}
