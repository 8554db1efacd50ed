import { questionStore, type CaptionData } from "../../canvas";
import type { CanvasStore } from "../drawing/canvas_store";

/** Gives the host the whole work, whatever has changed: what it stores is always complete. */
export function autosave(
  canvas: CanvasStore,
  captionDraft: CaptionData | undefined,
  recording: Blob | undefined,
): void {
  const { drawingState, currentPictures, editor } = canvas.pages;
  const { host } = editor;
  if (!drawingState || !host.autosaveDrawing) return;
  const { currentPageId } = drawingState;
  // Words that are being typed become a step of the history only when their label is left.
  const typedPage = canvas.typedPage();
  const pictures = Object.entries(currentPictures).filter(
    ([pageId, { compositeImageDataUrl: url }]) =>
      // Addresses that end with this page are of no use later.
      !url.startsWith("blob:") && !(typedPage && pageId === currentPageId),
  );
  // So do those in the open caption panel.
  const unfinished = {
    ...(typedPage && { fabricData: typedPage, isDirty: true }),
    ...(captionDraft && { captionData: captionDraft, isDirty: true }),
  };
  host.autosaveDrawing({
    pages: drawingState
      .toPages()
      .map((page) => (page.id === currentPageId ? { ...page, ...unfinished } : page)),
    compositeImageURLs: Object.fromEntries(
      pictures.map(([pageId, { compositeImageDataUrl: url, width, height }]) => [
        pageId,
        { url, width, height },
      ]),
    ),
    compositeImageScaleMappings: Object.fromEntries(pictures.map(([pageId, { scale }]) => [pageId, scale])),
    currentPageId,
    recording,
    questions: questionStore.getAllQuestions(),
    questionResponses: questionStore.getAllResponses(),
  });
}
