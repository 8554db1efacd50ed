import type { StyleProp } from "../../design/layout/style_sheet";
import type { TestID } from "../../design/layout/test_id";
import type { KivoraShortcut } from "../../canvas";
import { showFailure } from "../assets/show_failure";
import type { EditorStore } from "../editor_store";

/**
 * Something that one can do with the page. Each is a module of its own in `tools/`; the toolbar and its menus, the keys
 * and the response frames of a page all read the same record.
 */
export interface EditorAction {
  /** On its button, and for those who hear the page. */
  label: string;
  testID: TestID;
  icon: string;
  disabledIcon?: string;
  /** The event that a use of it is recorded as. */
  instrument?: string;
  /** Shortcuts, such as "t". */
  keys?: string;
  /** In the toolbar, and by its keys. Always, unless told otherwise. */
  isShown?(editor: EditorStore): boolean;
  isEnabled?(editor: EditorStore): boolean;
  /** For what goes on after the press: its button shows how it stands. */
  look?(editor: EditorStore): ButtonLook;
  /** A word at the corner of its button. */
  tag?(editor: EditorStore): string | undefined;
  /** What it makes fills the frame, when it was started from one. */
  run(editor: EditorStore, frame?: KivoraShortcut): void | Promise<void>;
}

export interface ButtonLook {
  icon: string;
  hoverIcon: string;
  style?: StyleProp;
  hoverStyle?: StyleProp;
  iconClassName?: string;
}

export function isShown(action: EditorAction, editor: EditorStore): boolean {
  return action.isShown?.(editor) ?? true;
}

export function isEnabled(action: EditorAction, editor: EditorStore): boolean {
  return action.isEnabled?.(editor) ?? true;
}

/** The one way to run an action: the page takes input again, and a failure doesn't pass unseen. */
export async function runAction(
  editor: EditorStore,
  action: EditorAction,
  frame?: KivoraShortcut,
): Promise<void> {
  if (!isEnabled(action, editor)) return;
  editor.canvas.setDisabled(false);
  try {
    await action.run(editor, frame);
  } catch (error) {
    await showFailure(action.label, error);
  }
}
