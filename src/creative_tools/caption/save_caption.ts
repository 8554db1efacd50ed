import { reaction, runInAction } from "mobx";
import type { CaptionData } from "../../canvas";
import { uploadAudio } from "../assets/upload_audio";
import type { EditorStore } from "../editor_store";
import { captionChange } from "./caption_data";

const MESSAGE_MS = 2000;

/** Gives the page on screen its caption, if that says anything new. */
export function saveCaption(editor: EditorStore, { text, audio, audioCaptionDuration }: CaptionData): void {
  const { pages } = editor;
  const before = pages.drawingState!.currentCaptionData();
  editor.closeOverlay();
  const isNewVoice = audio?.audioUrl !== before.audio?.audioUrl;
  const caption = {
    ...before,
    text,
    ...(isNewVoice && { audio, audioCaptionDuration, audioId: null }),
  };
  if (!captionChange(before, caption)) return;
  pages.setCaption(caption);
  if (isNewVoice && audio?.audioUrl) uploadAudio(editor, audio);
}

/** Tells what has become of the caption, also when undo has changed it. */
export function followCaptions(editor: EditorStore): () => void {
  return reaction(
    () => {
      const state = editor.pages.drawingState;
      return { pageId: state?.currentPageId, caption: state?.currentCaptionData() };
    },
    ({ pageId, caption }, before) => {
      if (pageId !== before.pageId || !caption || !before.caption) return;
      const text = captionChange(before.caption, caption);
      if (text) runInAction(() => (editor.captionStatusMessage = { text, duration: MESSAGE_MS }));
    },
  );
}
