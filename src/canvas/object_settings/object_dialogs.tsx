/*
 * Opens the dialogs of an object as layers over the page and carries their results back to the
 * scene. The settings and instructions dialogs report a change to the scene's editing and show a
 * short status message, while the choice of a student is left to its own dialog. Each promise
 * settles once its layer is closed.
 */
import type { FabricObject } from "fabric";
import { openLayer } from "../../design/dialogs/open_dialog";
import type { KivoraShortcut } from "../frames/kivora_shortcut";
import type { SceneCanvas } from "../scene/scene_canvas";
import { AccessibilitySettingsModal } from "./accessibility_settings_modal";
import { ShortcutInstructionsModal } from "./shortcut_instructions_modal";
import { StudentChoicePicker } from "./student_choice_picker";

const MESSAGE_MS = 2000;

export async function showAccessibilitySettings(scene: SceneCanvas, object: FabricObject): Promise<void> {
  let isOpen = true;
  const setChanged = (isChanged: boolean) => (scene.selection.accessibilitySettingsChanged = isChanged);
  // By the time this runs, the object may have left the canvas, and then there is nothing to
  // record or announce.
  const tellOfChange = () => {
    if (object.canvas !== scene.canvas) return;
    scene.editing.changed(object);
    scene.selection.showStatusMessage("Accessibility Updated", MESSAGE_MS);
  };
  // Clears the mark first, so that only changes made in this dialog count when it closes.
  setChanged(false);
  await openLayer((close) => (
    <AccessibilitySettingsModal
      fabricObject={object}
      flags={scene.flags}
      onUpdateFabricObject={() => {
        // A caption file may arrive after the dialog was closed.
        if (!isOpen) return tellOfChange();
        // While the dialog is open, an edit only sets the mark. Ten typed letters thus end in one
        // recorded change and one message after closing.
        setChanged(true);
        scene.inputs.onTyping?.();
      }}
      removeModal={close}
    />
  ));
  // From here on, an upload that ends late reports for itself, as no closing follows that would do
  // it.
  isOpen = false;
  if (scene.selection.accessibilitySettingsChanged) tellOfChange();
  setChanged(false);
}

export function showFrameInstructions(scene: SceneCanvas, frame: KivoraShortcut): Promise<void> {
  return openLayer((close) => (
    <ShortcutInstructionsModal
      fabricObject={frame}
      onClose={close}
      onConfirm={() => {
        // The change is recorded only on confirming; closing the dialog otherwise skips this and
        // the message.
        scene.editing.changed(frame);
        scene.selection.showStatusMessage("Instructions Updated", MESSAGE_MS);
        close();
      }}
    />
  ));
}

/** Lets a student choose one of the tools that a response frame offers. */
export function showStudentChoice(frame: KivoraShortcut): Promise<void> {
  return openLayer((close) => <StudentChoicePicker fabricObject={frame} onClose={close} />);
}
