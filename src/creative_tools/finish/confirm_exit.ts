import { OneAtATime } from "../../core/utils/one_at_a_time";
import { ask } from "../../design/dialogs/ask";
import { chooseWithPicture } from "../../design/dialogs/choose_with_picture";
import { ImageAssets } from "../../design/pictures/image_assets";
import type { EditorStore } from "../editor_store";

const leaving = new OneAtATime();

/** Leaves the editor, after a question when something would be lost. A recording is all that one leaves while it runs. */
export function confirmExit(editor: EditorStore, event?: { preventDefault(): void }): Promise<void> {
  event?.preventDefault();
  return leaving.run(() => leave(editor, event));
}

async function leave(editor: EditorStore, event: unknown): Promise<void> {
  const { host, pages, canvas, screenRecording, isExistingItem } = editor;
  if (screenRecording.state.isActive()) {
    const isSure = await ask({
      title: "Exit Recording?",
      message: "Don't worry, your drawing will be saved.\nAre you sure you want to exit recording?",
      ok: "Exit Recording",
      tone: "DANGER",
      isOverWork: true,
    });
    if (isSure) screenRecording.cancel();
    return;
  }
  if (editor.isEmpty) {
    host.onExit(event, true);
    return;
  }
  canvas.scene?.selection.exitAudioPlayback();
  // Of an answer that stands in the journal only the changes go, and not the work.
  if (host.isChange || (isExistingItem && !host.promptObj)) {
    host.onExit(event, false);
    return;
  }
  const { numPages } = pages.drawingState!;
  const plural = numPages === 1 ? "" : "s";
  const answer = await chooseWithPicture(
    {
      title: `Delete ${numPages} Page${plural}?`,
      picture: ImageAssets.Graphics.delete_post,
      message: `Are you sure you want to delete ${numPages} page${plural} of work and start over?`,
    },
    {
      delete: {
        text: "Delete and Start Over",
        tone: "DANGER",
        icon: ImageAssets.Icons.delete_white,
        testId: ":delete-post",
        instrument: "CreativeTools:DeletePost",
      },
      // Small children press what is blue, and each piece kept asks every next child one more question.
      ...(host.onKeepForLater && {
        keep: { text: "Keep for Later", tone: "CANCEL", testId: ":keep-for-later" },
      }),
    },
  );
  if (answer === "keep") host.onKeepForLater?.();
  else if (answer) host.onExit(event, true);
}
