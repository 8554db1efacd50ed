/*
 * Edits the instructions of one response frame in a dialog. What is typed stays in local state and
 * reaches the frame only on confirming, so closing drops it. SettingsModal asks before closing
 * whenever the typed text differs from the frame's.
 */
import { useState } from "react";
import { TextField } from "../../design/core/text_field";
import { useText } from "../../strings";
import type { KivoraShortcut } from "../frames/kivora_shortcut";
import { SettingsModal } from "./settings_modal";

interface ShortcutInstructionsModalProps {
  fabricObject: KivoraShortcut;
  onConfirm: () => void;
  onClose: () => void;
}

/** What a response frame says. Emptied, it says nothing; left alone, its default words. */
export function ShortcutInstructionsModal({
  fabricObject: frame,
  onConfirm,
  onClose,
}: ShortcutInstructionsModalProps) {
  const t = useText("creativeTools");
  const [text, setText] = useState(frame.customInstructions || undefined);
  const placeholder = t("creativeTools:shortcutInstructionsModalPlaceholder");
  return (
    <SettingsModal
      open
      p={3}
      title={t("creativeTools:shortcutInstructionsModalTitle")}
      onClose={onClose}
      holdsWork={(text ?? "") !== (frame.customInstructions ?? "")}
      onConfirm={() => {
        // The frame is updated before the caller's handler runs. For a frame without instructions,
        // the text is still undefined if nobody typed, but an empty string once typed words were
        // deleted again.
        frame.updateInstructions(text);
        onConfirm();
      }}
    >
      <TextField
        multiline
        fullWidth
        autoFocus
        rows={2}
        aria-label={placeholder}
        placeholder={placeholder}
        value={text ?? ""}
        onChange={(event) => setText(event.target.value)}
      />
    </SettingsModal>
  );
}
