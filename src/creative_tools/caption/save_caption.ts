import { reaction } from "mobx";
import type { CaptionData } from "../../canvas";
import { uploadAudio } from "../assets/upload_audio";
import type { EditorStore } from "../editor_store";
import { captionChange } from "./caption_data";

const MESSAGE_MS = 2000;

/**
 * Keeps what is written and spoken while the panel is open: it would go with the tab. A finished voice is sent up at once,
 * as long ones come back only from there.
 */
export function keepCaptionDraft(editor: EditorStore, entered: CaptionData): void {
  const before = editor.pages.currentCaption!;
  const knownVoice = (editor.captionDraft ?? before).audio?.audioUrl;
  const caption = changedCaption(before, entered);
  editor.captionDraft = captionChange(before, caption) ? caption : undefined;
  const { audio } = entered;
  if (audio?.audioUrl && !audio.isUnfinished && audio.audioUrl !== knownVoice) uploadAudio(editor, audio);
  editor.autosaveTyping();
}

/** Gives the page on screen its caption, if that says anything new. */
export function saveCaption(editor: EditorStore, entered: CaptionData): void {
  const { pages } = editor;
  const before = pages.currentCaption!;
  editor.closeOverlay();
  editor.captionDraft = undefined;
  const caption = changedCaption(before, entered);
  if (captionChange(before, caption)) pages.setCaption(caption);
}

function changedCaption(
  before: CaptionData,
  { text, audio, audioCaptionDuration }: CaptionData,
): CaptionData {
  const isNewVoice = audio?.audioUrl !== before.audio?.audioUrl;
  return { ...before, text, ...(isNewVoice && { audio, audioCaptionDuration, audioId: null }) };
}

/** Tells what has become of the caption, also when undo has changed it. */
export function followCaptions(editor: EditorStore): () => void {
  return reaction(
    () => ({ pageId: editor.pages.currentPageId, caption: editor.pages.currentCaption }),
    ({ pageId, caption }, before) => {
      if (pageId !== before.pageId || !caption || !before.caption) return;
      const text = captionChange(before.caption, caption);
      if (text) editor.captionStatusMessage = { text, duration: MESSAGE_MS };
    },
  );
}
