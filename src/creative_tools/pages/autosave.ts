import { questionStore, type CaptionData } from "../../canvas";
import type { CanvasStore } from "../drawing/canvas_store";

/**
 * Gives the host the whole work, whatever has changed: what it stores is always complete. The pictures of the pages can be
 * made again, and would be written anew with each stroke.
 */
export function autosave(canvas: CanvasStore, captionDraft: CaptionData | undefined): void {
  const { drawingState, editor } = canvas.pages;
  const { host } = editor;
  if (!drawingState || !host.autosaveDrawing) return;
  const { currentPageId } = drawingState;
  // Words that are being typed become a step of the history only when their label is left.
  const typedPage = canvas.typedPage();
  // So do those in the open caption panel.
  const unfinished = {
    ...(typedPage && { fabricData: typedPage, isDirty: true }),
    ...(captionDraft && { captionData: captionDraft, isDirty: true }),
  };
  host.autosaveDrawing({
    pages: drawingState
      .toPages()
      .map((page) => (page.id === currentPageId ? { ...page, ...unfinished } : page)),
    currentPageId,
    questions: questionStore.getAllQuestions(),
    questionResponses: questionStore.getAllResponses(),
  });
}
